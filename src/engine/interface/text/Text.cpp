/*
 * Shows a string as textured quads, one for each visible glyph. A change of a property voids the
 * shaping; Shaped then renews the TextBlock, BreakToFit chooses the size and the lines, and Build
 * places the quads and notes each letter's first vertex and outline. Measuring breaks the same
 * block differently, so whatever reads lines or advances must call BreakToFit first.
 */
#include "engine/interface/text/Text.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Effects.h"
#include "engine/interface/text/GlyphAtlas.h"
#include "engine/interface/text/TextBlock.h"
#include "engine/render/Sprite.h"

#include <algorithm>

namespace {

constexpr std::string_view defaultFont = "Fonts/Body";
/// The middle of a capital letter above the base line, in shares of the size.
constexpr float capitalMiddle = 0.365f;

/// Small letters are drawn twice as fine as they are shown, so that they look the same wherever they fall between
/// pixels. Sizes come in steps, so that texts share their glyphs.
int RasterSize(float shownPixels) {
    constexpr float finest = 80;
    constexpr int step = 4;
    // 10 pixels are drawn at 20, 60 at 80 and 100 at 100. Both limits are multiples of the step,
    // so rounding can't leave the range.
    const float wanted =
        Clamp(std::max(std::min(2 * shownPixels, finest), shownPixels), 16.0f, float{GlyphAtlas::largestSize});
    return RoundToInt(wanted / step) * step;
}

} // namespace

Text::Text() : block(std::make_unique<TextBlock>()) {}

// Defined here because destroying the unique_ptr needs the complete TextBlock, which the header
// only declares.
Text::~Text() = default;

void Text::Describe(Description<Text>& d) {
    d.Base<Graphic>();
    d.Field("text", &Text::text);
    d.Field("font", &Text::font);
    d.Field("size", &Text::size);
    d.Field("minSize", &Text::minSize);
    d.Field("maxSize", &Text::maxSize);
    d.Field("align", &Text::align);
    d.Field("wrap", &Text::wrap);
    d.Field("markup", &Text::markup);
    d.Field("upperCase", &Text::upperCase);
    d.Field("corners", &Text::corners);
    d.Method("SetText", &Text::SetBoundText);
}

template<class Field, class Value>
void Text::Change(Field& field, const Value& value) {
    // Setting the same value again costs neither shaping nor layout, so callers may do it in every
    // frame.
    if (field == value)
        return;
    field = value;
    shaped = false;
    MarkChanged();
    GetRect().MarkLayoutChanged();
}

void Text::SetText(std::string_view words) {
    Change(text, words);
}

void Text::SetMarkup(bool on) {
    Change(markup, on);
}

void Text::SetUpperCase(bool on) {
    Change(upperCase, on);
}

void Text::SetFont(const Ref<Font>& face) {
    Change(font, face);
}

void Text::SetSize(float units) {
    Change(size, units);
}

void Text::SetMinSize(float units) {
    Change(minSize, units);
}

void Text::SetMaxSize(float units) {
    Change(maxSize, units);
}

void Text::SetAlign(Align where) {
    Change(align, where);
}

void Text::SetWrap(bool on) {
    Change(wrap, on);
}

void Text::SetCorners(const std::array<Color, 4>& colors) {
    Change(corners, colors);
}

Vec2 Text::Preferred() {
    return {Measure(Axis::Horizontal).preferred, Measure(Axis::Vertical).preferred};
}

Vec2 Text::Extent() {
    BreakToFit();
    return block->Extent();
}

float Text::DistanceTo(std::size_t character) {
    BreakToFit();
    float distance = 0;
    // Glyphs are chosen by the index of their character in the text, as one glyph needn't stand
    // for exactly one character.
    for (const TextGlyph& glyph : block->Glyphs())
        if (glyph.shape.character < character)
            distance += block->AdvanceOf(glyph);
    return distance;
}

void Text::Rebuild() {
    MarkChanged();
    Built();
}

std::span<const Text::Letter> Text::Letters() {
    Built();
    return letters;
}

std::span<Vec3> Text::Vertices() {
    return Edit().positions;
}

void Text::OnFieldsRead() {
    Graphic::OnFieldsRead();
    // Fields named in Describe are bound to the members themselves and so bypass Change.
    shaped = false;
}

void Text::Build(MeshBuilder& mesh) {
    letters.clear();
    rims.clear();
    BreakToFit();

    const Rect area = GetRect().Local();
    const Vec2 shares = SharesOf(align);
    // The free height is shared out by the alignment: with 100 units of room, 40 of text and a
    // share of 0.5, the text starts 30 below the top edge. If the text is too tall, the difference
    // is negative and it sticks out.
    const float top = area.Max().y - (area.height - block->Extent().y) * shares.y;
    for (const TextBlock::Line& line : block->Lines()) {
        Vec2 pen{area.x + (area.width - line.width) * shares.x, top - line.baseline};
        for (const TextGlyph& glyph : block->Glyphs().subspan(line.begin, line.end - line.begin)) {
            // Noted before the vertices are added, so that the count is the index of the letter's
            // first one.
            letters.push_back({glyph.character.code, mesh.VertexCount()});
            if (glyph.character.picture)
                AddPicture(mesh, glyph, pen);
            else
                AddGlyph(mesh, glyph, pen);
            pen.x += block->AdvanceOf(glyph);
        }
    }
}

LayoutSize Text::Measure(Axis axis) {
    // The height depends on the width that the rectangle has now, so the width must be settled
    // first. Both are measured at the largest size, not at the one that BreakToFit finds.
    const float width = axis == Axis::Horizontal ? infinity : WrapWidth();
    return {.preferred = Shaped().Break(LargestSize(), width)[IndexOf(axis)]};
}

void Text::AddOutline(MeshBuilder& mesh, const MeshBuilder& face, float) {
    // The letters were built with room for the outline, so it follows whatever is done to their vertices.
    for (const Rim& rim : rims) {
        mesh.UseTexture(rim.page);
        const int first = mesh.VertexCount();
        // The outlined form has a cell of the same size, so the same corners serve and only the
        // horizontal texture coordinate moves.
        for (int i = rim.firstVertex; i < rim.firstVertex + 4; ++i)
            mesh.AddVertex(face.positions[i].XY(), face.colors[i], face.uvs[i] + Vec2{rim.uvShift, 0});
        mesh.JoinQuad(first);
    }
}

TextBlock& Text::Shaped() {
    // The flag is set before the font is known: if none can be loaded, that isn't tried again
    // until something changes.
    if (!std::exchange(shaped, true)) {
        if (!font)
            font = Assets::Load<Font>(defaultFont);
        if (font)
            block->Shape(text, *font, markup, upperCase);
    }
    return *block;
}

float Text::WrapWidth() const {
    return wrap ? GetRect().Size().x : infinity;
}

void Text::BreakToFit() {
    constexpr float tolerance = 0.01f;
    constexpr float precision = 0.5f;
    const Vec2 room = GetRect().Size() + Vec2::one * tolerance;
    // Each try leaves the block broken at the tried size. A size at which a word must be cut
    // counts as too large, even if the lines have room.
    const auto fits = [&](float tried) {
        const Vec2 extent = Shaped().Break(tried, WrapWidth());
        return extent.x <= room.x && extent.y <= room.y && !block->CutsAWord();
    };

    float tooLarge = LargestSize();
    if (!fits(tooLarge) && minSize > 0 && minSize < tooLarge) {
        float fitting = minSize;
        // Between 12 and 24, if about 20 fits, this tries 18, 21, 19.5, 20.25 and 19.875. The
        // smallest size itself isn't tested, so at that size the text may still overflow.
        while (tooLarge - fitting > precision) {
            const float middle = (fitting + tooLarge) / 2;
            (fits(middle) ? fitting : tooLarge) = middle;
        }
        // The last try may have been one that didn't fit, so the block is broken once more at the
        // size that was found.
        block->Break(fitting, WrapWidth());
    }
    if (wrap)
        block->LengthenLastLines(WrapWidth());
}

void Text::AddGlyph(MeshBuilder& mesh, const TextGlyph& glyph, Vec2 pen) {
    const TextStyle& style = glyph.character.style;
    const float glyphSize = style.SizeIn(block->LabelSize());
    const int rasterSize = RasterSize(glyphSize / Canvas::UnitsPerPixel());
    const float unitsPerTexel = glyphSize / static_cast<float>(rasterSize);
    const Outline* outline = GetRect().GetParts().outline;
    // 30 units at 1.5 units per pixel show as 20 pixels and are drawn at 40, so a texel is 0.75
    // units and an outline of 3 units becomes 4 texels. At least one texel keeps a thin outline
    // visible.
    const int rim = outline ? Clamp(RoundToInt(outline->Width() / unitsPerTexel), 1, GlyphAtlas::widestOutline) : 0;

    static const GlyphAtlas::Cell blank;
    const GlyphAtlas::Cell& cell =
        glyph.face ? GlyphAtlas::Shared().Find({glyph.face->Open(), glyph.shape.id, rasterSize, rim}) : blank;
    if (!cell.page) {
        // A glyph without a picture still gets its four vertices, since Letters promises them for
        // each letter.
        for (int i = 0; i < 4; ++i)
            mesh.AddVertex(pen, Color::clear);
        return;
    }

    const int first = mesh.VertexCount();
    const Vec2 origin = pen + Vec2{glyph.shape.offsetX, glyph.shape.offsetY} * glyphSize;
    // A tag's colour replaces the label's, but the label's alpha still counts, so coloured words
    // fade along with the rest.
    const Color tint = style.color ? style.color->WithAlpha(style.color->a * GetColor().a) : GetColor();
    // A cell with a page came from a face, so the pointer isn't null here.
    const float lean = glyph.face->slant == 0 ? 0 : std::tan(glyph.face->slant * degreesToRadians);
    mesh.UseTexture(cell.page);
    mesh.AddQuad(Rect::Between(origin + cell.area.Min() * unitsPerTexel, origin + cell.area.Max() * unitsPerTexel), {},
                 cell.uv);
    for (int i = 0; i < 4; ++i) {
        mesh.colors[first + i] = tint * corners[i];
        Vec3& position = mesh.positions[first + i];
        // Leaning about the middle of the capitals keeps the letter in place: at size 100 and 10
        // degrees, a corner 70 above the base line moves about 5.9 to the right, and one on the
        // line about 6.4 to the left.
        position.x += (position.y - pen.y - capitalMiddle * glyphSize) * lean;
    }
    if (outline)
        rims.push_back({first, cell.page, cell.outlineShift});
}

void Text::AddPicture(MeshBuilder& mesh, const TextGlyph& glyph, Vec2 pen) {
    const Sprite& picture = *glyph.character.picture;
    const float glyphSize = glyph.character.style.SizeIn(block->LabelSize());
    const float height = TextBlock::pictureHeight * glyphSize;
    // The advance was derived from the picture's proportions, so using it as the width keeps them.
    const Rect area{pen.x, pen.y + capitalMiddle * glyphSize - height / 2, block->AdvanceOf(glyph), height};
    mesh.UseTexture(picture.texture);
    mesh.AddQuad(area, Color::white.WithAlpha(GetColor().a), picture.Uv());
}
