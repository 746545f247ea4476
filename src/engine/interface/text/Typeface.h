#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

struct FT_FaceRec_;
struct hb_font_t;

/// A glyph as the shaper has placed it. Lengths are shares of the text's size.
struct ShapedGlyph {
    uint32_t id;
    /// The index of the first character that it stands for.
    uint32_t character;
    float advance;
    float offsetX;
    float offsetY;
};

/// How much of each pixel a glyph covers, rows from the bottom up; left and bottom are counted from the pen.
struct GlyphPicture {
    int left = 0;
    int bottom = 0;
    int width = 0;
    int height = 0;
    std::vector<uint8_t> coverage;
};

/// One face of an installed font file: HarfBuzz shapes with it, FreeType draws its glyphs.
class Typeface {
public:
    /// Opens each face once and keeps it for the whole run. Null, and a line in the log, if it isn't installed.
    static Typeface* Find(const std::string& fileName, int index);

    Typeface(const std::string& path, int index);
    Typeface(const Typeface&) = delete;
    Typeface& operator=(const Typeface&) = delete;
    ~Typeface();

    bool Has(char32_t code) const;
    /// Digits come out equally wide, so that a running clock stands still. Replaces what is in `glyphs`.
    void Shape(std::span<const char32_t> codes, std::vector<ShapedGlyph>& glyphs) const;
    /// Draws a glyph at a size in pixels, grown all round by `spread` pixels.
    GlyphPicture Draw(uint32_t glyph, int size, float spread) const;

    /// The line above and below the base line, as shares of the size; both are positive.
    float ascent = 0;
    float descent = 0;

private:
    FT_FaceRec_* outlines = nullptr;
    hb_font_t* shaper = nullptr;
    float unitsPerEm = 1;
};
