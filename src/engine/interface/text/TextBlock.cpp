/*
 * Turns text into positioned lines in two stages. Shape picks faces and makes glyphs whose
 * advances are in shares of the font size, so Break can be called for many sizes without shaping
 * again. LengthenLastLines may then break the result anew to even out paragraphs; it relies on the
 * lines and the size that Break left.
 */
#include "engine/interface/text/TextBlock.h"

#include "engine/render/Sprite.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <utility>

namespace {

/// Lets a text stay on one line in exactly the width that it asked for.
constexpr float widthTolerance = 0.01f;

bool IsSpace(char32_t code) {
    return code == U' ' || code == U'\n' || code == U'\u3000';
}

int BreakClassOf(char32_t code) {
    return u_getIntPropertyValue(static_cast<UChar32>(code), UCHAR_LINE_BREAK);
}

/// A paragraph's last line is too short if it takes less of the widest one.
constexpr float shortestLastLine = 0.4f;

/// After spaces and hyphens; and round Chinese characters, as long as punctuation stays with its word.
bool MayBreakBetween(char32_t before, char32_t after) {
    constexpr char32_t firstEastAsian = 0x2E80;
    // A space stays at the end of its line, where AddLine leaves it out of the width.
    if (IsSpace(after))
        return false;
    // A hyphen before a digit may be a minus sign, so "-5" stays whole.
    if (IsSpace(before) || (before == U'-' && !u_isdigit(static_cast<UChar32>(after))))
        return true;
    if (before < firstEastAsian && after < firstEastAsian)
        return false;
    // The picture code lies above the East Asian limit and would otherwise allow a break on either
    // side.
    if (before == StyledCharacter::pictureCode || after == StyledCharacter::pictureCode)
        return false;
    const int next = BreakClassOf(after);
    const bool clings = next == U_LB_CLOSE_PUNCTUATION || next == U_LB_CLOSE_PARENTHESIS || next == U_LB_EXCLAMATION ||
                        next == U_LB_NONSTARTER || next == U_LB_INFIX_NUMERIC;
    return !clings && BreakClassOf(before) != U_LB_OPEN_PUNCTUATION;
}

const Font::Face* FaceOf(const StyledCharacter& character, const Font& font) {
    return character.picture || character.code == U'\n' ? nullptr : font.FaceFor(character.code);
}

} // namespace

void TextBlock::Shape(std::string_view text, const Font& font, bool markup, bool upperCase) {
    glyphs.clear();
    const Font::Face* mainFace = font.MainFace();
    if (!mainFace)
        return;
    // Line heights come from the main face alone, so a character taken from another face doesn't
    // shift the lines.
    ascent = mainFace->Open()->ascent;
    descent = mainFace->Open()->descent;

    static std::vector<StyledCharacter> characters;
    ReadMarkup(text, markup, characters);
    // This maps one code to one code, so indices still hold, and it comes before the faces are
    // chosen, as they must have the capitals.
    if (upperCase)
        for (StyledCharacter& character : characters)
            character.code = u_toupper(static_cast<UChar32>(character.code));

    // Neighbours with the same face are shaped together. "ab", a newline and "cd" in one face give
    // a run at 0, a blank at 2 and a run at 3. With a main face present, only pictures and
    // newlines have no face.
    for (std::size_t begin = 0, end = 0; begin < characters.size(); begin = end) {
        const Font::Face* face = FaceOf(characters[begin], font);
        end = begin + 1;
        while (face && end < characters.size() && FaceOf(characters[end], font) == face)
            ++end;
        if (face)
            AddRun(std::span(characters).subspan(begin, end - begin), begin, *face);
        else
            AddBlank(characters[begin], begin);
    }
    // The buffer outlives the call and would otherwise keep hold of the pictures.
    characters.clear();
    for (TextGlyph& glyph : glyphs)
        if (glyph.character.code == U' ')
            glyph.shape.advance += font.wordSpacing;
    // This looks at neighbours across runs, so it has to wait until all glyphs are there.
    MarkLineBeginnings();
}

Vec2 TextBlock::Break(float labelSize, float width) {
    // AdvanceOf reads this size, so it must be set before any line is measured.
    brokenSize = labelSize;
    lines.clear();
    extent = {};
    // EndOfLine goes at least one glyph further, so this ends at any width.
    for (std::size_t begin = 0; begin < glyphs.size(); begin = lines.back().end)
        AddLine(begin, EndOfLine(begin, width));
    return extent;
}

void TextBlock::LengthenLastLines(float width) {
    if (lines.size() < 2)
        return;
    const std::vector<Line> found = std::exchange(lines, {});
    extent = {};
    for (std::size_t first = 0, next = 0; first < found.size(); first = next) {
        next = first + 1;
        while (next < found.size() && !BeginsParagraph(found[next]))
            ++next;
        const std::span paragraph = std::span(found).subspan(first, next - first);
        const float widest = std::ranges::max(paragraph, {}, &Line::width).width;
        // With a widest line of 100, a last line of 30 is below the limit of 40, and the paragraph
        // is broken again at a smaller width. Other paragraphs come out as they were, provided the
        // width is the one that Break had.
        const bool isShort = paragraph.size() > 1 && paragraph.back().width < shortestLastLine * widest;
        const float narrowed = isShort ? NarrowestFor(paragraph, width) : width;
        for (std::size_t begin = paragraph.front().begin; begin < paragraph.back().end; begin = lines.back().end)
            AddLine(begin, EndOfLine(begin, narrowed));
    }
}

bool TextBlock::CutsAWord() const {
    // A paragraph may begin with a space, which is never marked as a beginning, so its first line
    // is left out.
    return std::ranges::any_of(
        lines, [this](const Line& line) { return !BeginsParagraph(line) && !glyphs[line.begin].mayBeginLine; });
}

float TextBlock::AdvanceOf(const TextGlyph& glyph) const {
    return glyph.shape.advance * glyph.character.style.SizeIn(brokenSize);
}

void TextBlock::AddRun(std::span<const StyledCharacter> run, std::size_t first, const Font::Face& face) {
    static std::vector<char32_t> codes;
    static std::vector<ShapedGlyph> shapes;
    codes.clear();
    for (const StyledCharacter& character : run)
        codes.push_back(character.code);
    face.Open()->Shape(codes, shapes);
    for (const ShapedGlyph& shape : shapes) {
        // The shaper counts within the run, so the character is looked up first and the index is
        // moved to the whole text afterwards.
        glyphs.push_back({run[shape.character], &face, shape});
        glyphs.back().shape.character += first;
    }
}

void TextBlock::AddBlank(const StyledCharacter& character, std::size_t index) {
    // A newline has no width, and its height of 1 keeps the division valid. A picture of 64 by 32
    // advances by twice its height.
    const Vec2 size = character.picture ? character.picture->Size() : Vec2{0, 1};
    const ShapedGlyph shape{.character = static_cast<std::uint32_t>(index), .advance = pictureHeight * size.x / size.y};
    glyphs.push_back({character, nullptr, shape});
}

void TextBlock::MarkLineBeginnings() {
    for (std::size_t i = 1; i < glyphs.size(); ++i)
        glyphs[i].mayBeginLine = MayBreakBetween(glyphs[i - 1].character.code, glyphs[i].character.code);
}

std::size_t TextBlock::EndOfLine(std::size_t begin, float width) const {
    std::size_t lastChance = begin;
    float used = 0;
    for (std::size_t i = begin; i < glyphs.size(); ++i) {
        const char32_t code = glyphs[i].character.code;
        if (code == U'\n')
            return i + 1;
        // Noted before the width is tested, so the glyph that overflows can itself begin the next
        // line. With glyphs 10 wide, "ab cd" in a width of 35 overflows at "c" and ends the line
        // at 3; in 15 it overflows at "b" and is cut at 1.
        if (glyphs[i].mayBeginLine)
            lastChance = i;
        used += AdvanceOf(glyphs[i]);
        // A word that is longer than the line is cut.
        if (used > width + widthTolerance && !IsSpace(code) && i > begin)
            return lastChance > begin ? lastChance : i;
    }
    return glyphs.size();
}

bool TextBlock::BeginsParagraph(const Line& line) const {
    return line.begin == 0 || glyphs[line.begin - 1].character.code == U'\n';
}

float TextBlock::NarrowestFor(std::span<const Line> paragraph, float width) const {
    // A width fits if the paragraph takes no more lines than before and no word is cut.
    const auto fits = [&](float tried) {
        std::size_t begin = paragraph.front().begin;
        for (std::size_t line = 0; line < paragraph.size() && begin < paragraph.back().end; ++line) {
            begin = EndOfLine(begin, tried);
            if (begin < paragraph.back().end && !glyphs[begin].mayBeginLine)
                return false;
        }
        return begin == paragraph.back().end;
    };
    constexpr float precision = 2;
    float tooNarrow = 0;
    // Halving from 300 takes eight tries to come within 2. The result is either a width that
    // fitted or the one passed in, if nothing narrower did.
    while (width - tooNarrow > precision) {
        const float middle = (tooNarrow + width) / 2;
        (fits(middle) ? width : tooNarrow) = middle;
    }
    return width;
}

void TextBlock::AddLine(std::size_t begin, std::size_t end) {
    Line line{begin, end};
    float pen = 0;
    float largestSize = 0;
    for (const TextGlyph& glyph : Glyphs().subspan(begin, end - begin)) {
        pen += AdvanceOf(glyph);
        // Spaces move the pen but count only once something visible follows, so trailing ones
        // don't disturb the alignment.
        if (!IsSpace(glyph.character.code))
            line.width = pen;
        largestSize = std::max(largestSize, glyph.character.style.SizeIn(brokenSize));
    }
    // The extent so far is the bottom of the line above, so lines must be added from the top down.
    // With ascent 0.9, descent 0.25 and size 20, the base lines lie at 18 and 41. A newline has a
    // size too, which gives an empty line its height.
    line.baseline = extent.y + ascent * largestSize;
    extent = {std::max(extent.x, line.width), line.baseline + descent * largestSize};
    lines.push_back(line);
}
