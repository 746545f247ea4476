#pragma once

#include "engine/interface/RectTransform.h"

/// Says what size its object wants in a layout, over what its text, image or group says. -1 leaves a value to them.
class LayoutItem : public UiComponent, public LayoutSource {
public:
    static void Describe(Description<LayoutItem>& d);

    Vec2 Preferred() const { return preferred; }
    /// The parent's group leaves the object where it is.
    bool IsIgnored() const { return ignore; }
    void SetLeast(Vec2 size);
    void SetPreferred(Vec2 size);
    void SetIgnored(bool ignored);

    LayoutSize Measure(Axis axis) override;
    int LayoutPriority() const override { return priority; }

private:
    Vec2 least{-1, -1};
    Vec2 preferred{-1, -1};
    Vec2 flexible{-1, -1};
    int priority = 1;
    bool ignore = false;
};

/// Gives its rectangle the preferred size of its text, image or group. In content: {"width": true, "height": true}.
class SizeFitter : public UiComponent {
public:
    static void Describe(Description<SizeFitter>& d);

    bool Fits(Axis axis) const { return axis == Axis::Horizontal ? width : height; }

    void OnEnable() override;

private:
    bool width = false;
    bool height = false;
};
