#pragma once

#include "engine/interface/layout/LayoutSource.h"
#include "engine/math/Shapes.h"
#include "engine/scene/Transform.h"

#include <array>
#include <optional>

class Canvas;
class CanvasGroup;
class Control;
class Graphic;
class LayoutGroup;
class LayoutItem;
class Mask;
class Outline;
class Shadow;
class SizeFitter;

/// The transform of an interface object: a rectangle that is anchored in its parent's. What follows from anchors is
/// right at once; what a layout group gives is right at the end of the frame, or after `Ui::LayoutNow`.
///
/// In content: "rect": {"anchorMin", "anchorMax", "pivot", "anchoredPosition", "sizeDelta"}, each [x, y]. Anchors and
/// pivot are in the middle unless given; "anchor" sets all three. "offsetMin" and "offsetMax" may stand in place of
/// position and size, and "stretch": [left, bottom, right, top] fills the parent but for these margins.
class RectTransform final : public Transform {
public:
    /// The object's interface components that are switched on, so that layout and drawing need no searches.
    struct Parts {
        /// Also while it is switched off: the canvases below it must not take themselves for roots.
        Canvas* canvas = nullptr;
        CanvasGroup* canvasGroup = nullptr;
        Control* control = nullptr;
        Graphic* graphic = nullptr;
        LayoutGroup* group = nullptr;
        LayoutItem* item = nullptr;
        Mask* mask = nullptr;
        Outline* outline = nullptr;
        Shadow* shadow = nullptr;
        SizeFitter* fitter = nullptr;
        std::vector<LayoutSource*> sources;
    };

    static void Describe(Description<RectTransform>& d);
    /// Null for an object with a plain transform.
    static RectTransform* Of(const SceneObject& object);

    Vec2 AnchorMin() const { return anchorMin; }
    Vec2 AnchorMax() const { return anchorMax; }
    Vec2 Pivot() const { return pivot; }
    /// The pivot's distance from the anchors. The depth is the local position's.
    Vec2 AnchoredPosition() const { return anchoredPosition; }
    /// Where in the parent the pivot lies at an anchored position of zero.
    Vec2 AnchorPoint() const;
    /// The size beyond the anchors.
    Vec2 SizeDelta() const { return sizeDelta; }
    /// The distances of the lower left and the upper right corner from their anchors.
    Vec2 OffsetMin() const { return anchoredPosition - Scale(sizeDelta, pivot); }
    Vec2 OffsetMax() const { return OffsetMin() + sizeDelta; }
    void SetAnchorMax(Vec2 anchor) { SetAnchors(anchorMin, anchor); }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 share);
    void SetAnchoredPosition(Vec2 position);
    void SetSizeDelta(Vec2 delta);
    void SetOffsetMin(Vec2 offset) { SetOffsets(offset, OffsetMax()); }
    void SetOffsets(Vec2 min, Vec2 max);

    Vec2 Size() const { return size; }
    /// Keeps the anchors.
    void SetSize(Axis axis, float length);
    /// The rectangle in its own space, where the pivot is the origin.
    Rect Local() const { return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y}; }
    /// Lower left, upper left, upper right, lower right.
    std::array<Vec3, 4> WorldCorners() const;

    RectTransform* ParentRect() const;
    const Parts& GetParts() const;

    /// Something has changed that a layout group or a size fitter goes by.
    void MarkLayoutChanged();
    /// For layout groups: anchors it at the parent's upper left, `distance` from the left or the upper edge.
    void Place(Axis axis, float distance, float length);

    void OnFieldsRead() override;

protected:
    void OnMoved() override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;
    void OnComponentsChanged() override;

private:
    friend class Layout;

    Rect ParentArea() const;
    void StoreOffsets(Vec2 min, Vec2 max);
    void ApplyShortForms();
    void Resolve();
    void ResolveChildren();

    Vec2 anchorMin{0.5f, 0.5f};
    Vec2 anchorMax{0.5f, 0.5f};
    Vec2 pivot{0.5f, 0.5f};
    Vec2 anchoredPosition;
    Vec2 sizeDelta{100, 100};

    // Content's short forms. They are turned into the fields above when they have been read.
    std::optional<Vec2> givenAnchor, givenOffsetMin, givenOffsetMax;
    std::optional<Vec4> givenStretch;

    Vec2 size{100, 100};
    Vec2 resolvedPosition;
    mutable Parts parts;
    mutable bool partsKnown = false;
    std::array<std::optional<LayoutSize>, 2> measured;
    bool awaitsLayout = false;
};

/// A component that needs a rectangle.
class UiComponent : public Component {
public:
    /// Throws if the object has a plain transform.
    RectTransform& GetRect() const;
};
