/*
 * Walks the objects below a root canvas and lists its graphics with the matrix, tint, window and
 * order that apply to them. Each object changes a `Placement` that its children then start from as
 * a copy. At the end the list is sorted by order, from back to front.
 */
#include "engine/interface/Placement.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/controls/Control.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace {

Rect Narrowed(const std::optional<Rect>& window, const Rect& area, const Matrix& toCanvas) {
    const Box bounds = Box{{area.x, area.y, 0}, {area.Max().x, area.Max().y, 0}}.Transformed(toCanvas);
    if (!window)
        return Rect::Between(bounds.min.XY(), bounds.max.XY());
    const Vec2 min = Max(bounds.min.XY(), window->Min());
    // The outer `Max` keeps a window from turning inside out: 0 to 10 against a mask from 20 to 30
    // gives 20 to 20, which is empty.
    return Rect::Between(min, Max(min, Min(bounds.max.XY(), window->Max())));
}

/// Lists the object's own graphic, and changes `placement` to what holds for those below it.
void Visit(const RectTransform& rect, Placement& placement, std::vector<Placement>& placements) {
    const RectTransform::Parts& parts = rect.GetParts();
    // A nested canvas replaces the order from above and does not add to it.
    if (parts.canvas)
        placement.order = parts.canvas->order;
    if (parts.canvasGroup) {
        placement.tint.a *= Clamp01(parts.canvasGroup->alpha);
        // Once a group lets pointers through, no group below it can block them again.
        placement.blocksPointer &= parts.canvasGroup->blocksPointer;
    }
    if (parts.control)
        placement.tint = placement.tint * parts.control->Tint();
    if (parts.graphic) {
        placement.graphic = parts.graphic;
        placements.push_back(placement);
    }
    // Comes after the graphic is listed, so a mask cuts what is below it but not the graphic on
    // its own object.
    if (parts.mask)
        placement.window = Narrowed(placement.window, rect.Local(), placement.toCanvas);
}

void Gather(const SceneObject& object, Placement& placement, std::vector<Placement>& placements) {
    if (const RectTransform* rect = RectTransform::Of(object)) {
        // A disabled canvas hides its whole branch. An object without a rectangle is passed
        // through to its children.
        if (const Canvas* canvas = rect->GetParts().canvas; canvas && !canvas->Enabled())
            return;
        Visit(*rect, placement, placements);
    }
    for (const SceneObject* child : object.ChildView()) {
        if (!child->ActiveSelf())
            continue;
        const Transform& local = *child->transform;
        // A copy for each child, or one sibling's tint and window would leak into the next.
        Placement below = placement;
        below.toCanvas =
            placement.toCanvas * Matrix::From(local.LocalPosition(), local.LocalRotation(), local.LocalScale());
        Gather(*child, below, placements);
    }
}

} // namespace

// Compares what changes the look, so `blocksPointer` and the graphic itself are left out.
bool Placement::LooksLike(const Placement& other) const {
    return tint == other.tint && window == other.window && order == other.order &&
           std::ranges::equal(toCanvas.columns, other.toCanvas.columns);
}

void GatherPlacements(const Canvas& canvas, std::vector<Placement>& placements) {
    placements.clear();
    if (canvas.IsDestroyed())
        return;
    Placement root;
    Gather(*canvas.object, root, placements);
    // Stable, so that graphics of equal order stay in the order of the walk, parents behind their
    // children. Orders 0, 5, 0 become 0, 0, 5.
    if (!std::ranges::is_sorted(placements, {}, &Placement::order))
        std::ranges::stable_sort(placements, {}, &Placement::order);
}
