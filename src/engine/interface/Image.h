#pragma once

#include "engine/interface/SpriteGraphic.h"

/// Shows a sprite, or without one a plain quad.
///
/// In content: {"sprite", "color", "kind": "Simple" | "Sliced" | "Filled", "fill", "fillDirection", "keepAspect",
/// "borderScale", "slant"}. A filled image whose sprite has a border is sliced, too.
class Image : public SpriteGraphic {
public:
    enum class Kind { Simple, Sliced, Filled };
    /// Where a filled image grows to. The round ones begin at the top.
    enum class FillDirection { Right, Left, Up, Down, Clockwise, CounterClockwise };

    static void Describe(Description<Image>& d);

    float Fill() const { return Clamp01(fill); }
    void SetFill(float share);

    void Build(MeshBuilder& mesh) override;

protected:
    bool IsSliced() const override { return kind != Kind::Simple && HasBorder(); }

private:
    Rect ShownArea() const;
    void CutToFill(MeshBuilder& mesh, const Rect& area) const;

    Kind kind = Kind::Simple;
    float fill = 1;
    FillDirection fillDirection = FillDirection::Right;
    bool keepAspect = false;
    float borderScale = 1;
    /// Degrees by which it leans to the right, about its middle.
    float slant = 0;
};
