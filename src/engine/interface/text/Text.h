#pragma once

#include "engine/interface/Align.h"
#include "engine/interface/Graphic.h"

#include <memory>

class Font;
class TextBlock;
struct TextGlyph;

/// A label. With `markup`, which must be off for all that players write, it knows `<size=N>`, `<size=N%>`,
/// `<color=#RRGGBB>` or a colour's name, their closing tags, `<br>` and `<sprite="coins" index=0>`.
///
/// In content: {"text", "font": "Fonts/Body", "size", "color", "align": "Left", "wrap", "markup", "upperCase",
/// "minSize", "maxSize", "corners": [lower left, upper left, upper right, lower right]}. With a "minSize" it takes the
/// largest size up to "maxSize" (or else "size") at which it fits its rectangle.
class Text : public Graphic, public LayoutSource {
public:
    /// Each has four vertices, spaces too.
    struct Letter {
        char32_t code;
        int firstVertex;
    };

    Text();
    ~Text() override;
    static void Describe(Description<Text>& d);

    const std::string& GetText() const { return text; }
    void SetText(std::string_view words);
    bool Markup() const { return markup; }
    void SetMarkup(bool on);
    void SetUpperCase(bool on);
    const Ref<Font>& GetFont() const { return font; }
    void SetFont(const Ref<Font>& face);
    float Size() const { return size; }
    float MinSize() const { return minSize; }
    float MaxSize() const { return maxSize; }
    void SetSize(float units);
    void SetMinSize(float units);
    void SetMaxSize(float units);
    void SetAlign(Align where);
    void SetWrap(bool on);
    /// Multiplied into the corners of each letter.
    void SetCorners(const std::array<Color, 4>& colors);

    /// Its width without wrapping, and its height in the width that it has.
    Vec2 Preferred();
    /// The room that it takes as it is shown, which is more than its rectangle if it doesn't fit.
    Vec2 Extent();
    /// The width of the first so many characters, in a text of one line.
    float DistanceTo(std::size_t character);

    /// Builds the mesh anew, which undoes what was written to `Vertices`.
    void Rebuild();
    std::span<const Letter> Letters();
    /// What is written here in this frame is drawn until the mesh is next built.
    std::span<Vec3> Vertices();

    void OnFieldsRead() override;
    void Build(MeshBuilder& mesh) override;
    LayoutSize Measure(Axis axis) override;

protected:
    void AddOutline(MeshBuilder& mesh, const MeshBuilder& face, float width) override;

private:
    /// Where in the glyph atlas a letter's outlined form lies, from its plain one.
    struct Rim {
        int firstVertex;
        Ref<Texture> page;
        float uvShift;
    };

    /// For content, which can't pass a view.
    void SetBoundText(const std::string& words) { SetText(words); }
    template<class Field, class Value>
    void Change(Field& field, const Value& value);
    TextBlock& Shaped();
    float LargestSize() const { return minSize > 0 && maxSize > 0 ? maxSize : size; }
    float WrapWidth() const;
    void BreakToFit();
    void AddGlyph(MeshBuilder& mesh, const TextGlyph& glyph, Vec2 pen);
    void AddPicture(MeshBuilder& mesh, const TextGlyph& glyph, Vec2 pen);

    std::string text;
    Ref<Font> font;
    float size = 24;
    float minSize = 0;
    float maxSize = 0;
    Align align = Align::Centre;
    bool wrap = false;
    bool markup = true;
    bool upperCase = false;
    std::array<Color, 4> corners;

    std::unique_ptr<TextBlock> block;
    bool shaped = false;
    std::vector<Letter> letters;
    std::vector<Rim> rims;
};
