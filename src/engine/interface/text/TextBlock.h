#pragma once

#include "engine/interface/text/Font.h"
#include "engine/interface/text/Markup.h"
#include "engine/interface/text/Typeface.h"
#include "engine/math/Vectors.h"

/// A glyph, a picture or a line break of a text.
struct TextGlyph {
    StyledCharacter character;
    /// Null for a picture or a line break.
    const Font::Face* face = nullptr;
    ShapedGlyph shape{};
    /// A line may begin with it.
    bool mayBeginLine = false;
};

/// The glyphs of a text and the lines that they are broken into. Shaping, the costly half, holds for every size.
class TextBlock {
public:
    /// A picture is this high, in shares of the text's size.
    static constexpr float pictureHeight = 1.2f;

    struct Line {
        std::size_t begin = 0;
        std::size_t end = 0;
        /// Without the spaces at its end.
        float width = 0;
        /// From the top of the block.
        float baseline = 0;
    };

    void Shape(std::string_view text, const Font& font, bool markup, bool upperCase);
    /// Gives the size of the whole block.
    Vec2 Break(float labelSize, float width);
    /// Breaks it anew, into as many lines, where a paragraph ends in a line with little more than a word.
    void LengthenLastLines(float width);

    std::span<const TextGlyph> Glyphs() const { return glyphs; }
    std::span<const Line> Lines() const { return lines; }
    /// The size that it was last broken with, and what came of it.
    float LabelSize() const { return brokenSize; }
    Vec2 Extent() const { return extent; }
    /// Whether a word was longer than a line.
    bool CutsAWord() const;
    float AdvanceOf(const TextGlyph& glyph) const;

private:
    void AddRun(std::span<const StyledCharacter> run, std::size_t first, const Font::Face& face);
    void AddBlank(const StyledCharacter& character, std::size_t index);
    void MarkLineBeginnings();
    bool BeginsParagraph(const Line& line) const;
    std::size_t EndOfLine(std::size_t begin, float width) const;
    /// The least width, up to the given one, at which a paragraph takes no more lines than it has.
    float NarrowestFor(std::span<const Line> paragraph, float width) const;
    void AddLine(std::size_t begin, std::size_t end);

    std::vector<TextGlyph> glyphs;
    std::vector<Line> lines;
    float ascent = 0;
    float descent = 0;
    float brokenSize = 0;
    Vec2 extent;
};
