#pragma once

#include "engine/interface/RectTransform.h"
#include "engine/math/Color.h"

/// Something that is drawn behind the graphic of its object, in one colour.
class GraphicEffect : public UiComponent {
public:
    static void Describe(Description<GraphicEffect>& d);

    Color GetColor() const { return color; }
    void SetColor(Color tint);

    void OnEnable() override { Redraw(); }
    void OnDisable() override { Redraw(); }

protected:
    void Redraw();

private:
    Color color = Color::black;
};

/// A rim round a graphic or its letters. In content: {"color", "width"}.
class Outline : public GraphicEffect {
public:
    static void Describe(Description<Outline>& d);

    float Width() const { return width; }

private:
    float width = 2;
};

/// A moved copy of a graphic with its outline. In content: {"color", "offset": [x, y]}.
class Shadow : public GraphicEffect {
public:
    static void Describe(Description<Shadow>& d);

    Vec2 Offset() const { return offset; }
    void SetOffset(Vec2 units);

private:
    Vec2 offset{0, -2};
};

/// Cuts all graphics below it to its rectangle, taken upright in the canvas. Outside it they take no pointer.
class Mask : public UiComponent {};
