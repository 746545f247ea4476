#pragma once

#include "engine/assets/Asset.h"

#include <optional>
#include <vector>

class Sprite;
class Typeface;

/// A list of installed faces; each character is taken from the first that has it.
/// In content: {"type": "Font", "faces": [{"file": "NotoSansCJK-Bold.ttc", "index": 2, "slant": 10}]}.
class Font : public Asset {
public:
    struct Face {
        std::string file;
        /// In a file with several faces.
        int index = 0;
        /// Degrees by which an upright face is leant, to go with an italic one.
        float slant = 0;

        static void Describe(Description<Face>& d);
        /// Null if it isn't installed. The file is only opened when a text needs it.
        Typeface* Open() const;

        mutable std::optional<Typeface*> opened;
    };

    std::vector<Face> faces;
    /// Added to each space, in shares of the size: outlines close the narrow gaps of a heavy face.
    float wordSpacing = 0;

    static void Describe(Description<Font>& d);

    /// The first that is installed, or null. It sets the height of lines.
    const Face* MainFace() const;
    /// If no face has it, the main one, which draws a box.
    const Face* FaceFor(char32_t code) const;
};

/// The pictures that `<sprite="NAME" index=0>` puts into a text: the asset "Fonts/Pictures/NAME".
class InlinePictures : public Asset {
public:
    std::vector<Ref<Sprite>> sprites;

    static void Describe(Description<InlinePictures>& d);
};
