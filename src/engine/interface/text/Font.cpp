/*
 * Finds which installed typeface draws a character: FaceFor tries the faces in their order, each
 * opened when first needed, and falls back to MainFace.
 */
#include "engine/interface/text/Font.h"

#include "engine/describe/Description.h"
#include "engine/interface/text/Typeface.h"
#include "engine/render/Sprite.h"

void Font::Face::Describe(Description<Face>& d) {
    d.Field("file", &Face::file);
    d.Field("index", &Face::index);
    d.Field("slant", &Face::slant);
}

Typeface* Font::Face::Open() const {
    // The optional is set even when the lookup gives null, so a face that isn't installed is
    // looked for once, not for each character.
    if (!opened)
        opened = Typeface::Find(file, index);
    return *opened;
}

void Font::Describe(Description<Font>& d) {
    d.Field("faces", &Font::faces);
    d.Field("wordSpacing", &Font::wordSpacing);
}

const Font::Face* Font::MainFace() const {
    for (const Face& face : faces)
        if (face.Open())
            return &face;
    return nullptr;
}

const Font::Face* Font::FaceFor(char32_t code) const {
    for (const Face& face : faces)
        if (const Typeface* typeface = face.Open(); typeface && typeface->Has(code))
            return &face;
    return MainFace();
}

void InlinePictures::Describe(Description<InlinePictures>& d) {
    d.Field("sprites", &InlinePictures::sprites);
}
