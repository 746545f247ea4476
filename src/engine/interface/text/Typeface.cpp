/*
 * Finds installed font files by name, turns characters into placed glyphs with HarfBuzz and turns
 * glyphs into coverage pictures with FreeType. A face is opened on the first request for its file
 * name and index, and later requests get the same object. Shaping yields glyph numbers that
 * drawing takes, so both libraries must open the same file at the same index. All faces use one
 * library, stroker and buffer, so calls that shape or draw must not overlap.
 */
#include "engine/interface/text/Typeface.h"

#include "engine/base/Log.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>

namespace {

/// FreeType counts in 64ths of a pixel.
constexpr float subpixels = 64;

/// What all faces share. The faces are closed before the library that made them.
struct Shared {
    Shared() {
        FT_Init_FreeType(&library);
        FT_Stroker_New(library, &stroker);
    }
    ~Shared() {
        // Members are destroyed only after this body has run, so without this the faces would be
        // closed after their library is gone.
        faces.clear();
        hb_buffer_destroy(buffer);
        FT_Stroker_Done(stroker);
        FT_Done_FreeType(library);
    }

    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    hb_buffer_t* buffer = hb_buffer_create();
    // A null entry records that a face could not be opened, so the folders aren't searched for it
    // again.
    std::map<std::pair<std::string, int>, std::unique_ptr<Typeface>> faces;
};

Shared& GetShared() {
    static Shared shared;
    return shared;
}

// Gives the first file of that name in either folder or below it. With the error code, a missing
// folder counts as empty instead of throwing.
std::optional<std::string> InstalledPath(const std::string& fileName) {
    for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"}) {
        std::error_code ignored;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, ignored))
            if (entry.path().filename() == fileName)
                return entry.path().string();
    }
    return std::nullopt;
}

// FreeType measures `top` from the base line up to the highest row: a top of 10 with 12 rows gives
// a bottom of -2. Rows are stored from the top down here, hence the backward loop. Only `width`
// bytes of each are copied, as `pitch` may include padding.
GlyphPicture PictureOf(const FT_BitmapGlyphRec& drawn) {
    const int width = static_cast<int>(drawn.bitmap.width);
    const int height = static_cast<int>(drawn.bitmap.rows);
    GlyphPicture picture{.left = drawn.left, .bottom = drawn.top - height, .width = width, .height = height};
    for (int row = height - 1; row >= 0; --row) {
        const uint8_t* first = drawn.bitmap.buffer + row * drawn.bitmap.pitch;
        picture.coverage.insert(picture.coverage.end(), first, first + width);
    }
    return picture;
}

} // namespace

Typeface* Typeface::Find(const std::string& fileName, int index) {
    auto [entry, isNew] = GetShared().faces.try_emplace({fileName, index});
    std::unique_ptr<Typeface>& face = entry->second;
    if (isNew) {
        if (const std::optional<std::string> path = InstalledPath(fileName))
            face = std::make_unique<Typeface>(*path, index);
        // The constructor can't return a failure; it leaves `outlines` null instead, which is
        // tested here.
        if (!face || !face->outlines) {
            Log::Error("The font " + fileName + " is not installed or can't be read");
            face.reset();
        }
    }
    return face.get();
}

Typeface::Typeface(const std::string& path, int index) {
    if (FT_New_Face(GetShared().library, path.c_str(), index, &outlines) != 0)
        return;
    hb_blob_t* file = hb_blob_create_from_file(path.c_str());
    hb_face_t* face = hb_face_create(file, index);
    shaper = hb_font_create(face);
    // The font holds a reference to the face, and the face one to the file, so these two calls
    // only give up the local references.
    hb_face_destroy(face);
    hb_blob_destroy(file);

    unitsPerEm = outlines->units_per_EM;
    ascent = outlines->ascender / unitsPerEm;
    // FreeType's descender is negative below the base line: -200 of 1000 units becomes 0.2.
    descent = -outlines->descender / unitsPerEm;
}

Typeface::~Typeface() {
    hb_font_destroy(shaper);
    FT_Done_Face(outlines);
}

bool Typeface::Has(char32_t code) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(shaper, code, &glyph);
}

void Typeface::Shape(std::span<const char32_t> codes, std::vector<ShapedGlyph>& glyphs) const {
    static constexpr hb_feature_t evenDigits{HB_TAG('t', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START,
                                             HB_FEATURE_GLOBAL_END};
    hb_buffer_t* buffer = GetShared().buffer;
    const int length = static_cast<int>(codes.size());
    hb_buffer_clear_contents(buffer);
    // Each character's cluster is its index in `codes`, which is how `ShapedGlyph::character` gets
    // its meaning.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(codes.data()), length, 0, length);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    // Fills in only what is still unset, such as the script, so the direction must be set before
    // it.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(shaper, buffer, &evenDigits, 1);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    // The font's scale was never set, so HarfBuzz answers in the face's own units and one division
    // gives shares of the size.
    const auto share = [this](hb_position_t units) { return static_cast<float>(units) / unitsPerEm; };
    glyphs.clear();
    for (unsigned i = 0; i < count; ++i) {
        glyphs.push_back({infos[i].codepoint, infos[i].cluster, share(places[i].x_advance), share(places[i].x_offset),
                          share(places[i].y_offset)});
    }
}

GlyphPicture Typeface::Draw(uint32_t glyph, int size, float spread) const {
    FT_Glyph shape = nullptr;
    // Bitmaps embedded in the font are refused because the stroker needs an outline.
    if (FT_Set_Pixel_Sizes(outlines, 0, size) != 0 ||
        FT_Load_Glyph(outlines, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Get_Glyph(outlines->glyph, &shape) != 0) {
        return {};
    }
    if (spread > 0) {
        FT_Stroker stroker = GetShared().stroker;
        // The radius is in 64ths of a pixel: a spread of 1.5 becomes 96.
        FT_Stroker_Set(stroker, static_cast<FT_Fixed>(spread * subpixels), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&shape, stroker, /*inside*/ false, /*destroy*/ true);
    }
    GlyphPicture picture;
    // On success `shape` is replaced by the bitmap glyph and the outline is freed; on failure it
    // stays the outline. Either way exactly one glyph is left to free below.
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, /*destroy*/ true) == 0)
        picture = PictureOf(*reinterpret_cast<FT_BitmapGlyph>(shape));
    FT_Done_Glyph(shape);
    return picture;
}
