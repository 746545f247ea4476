/*
 * Ties the canvases to the frame: it adds them to the draw lists, brings layouts up to date, finds
 * the graphic under a pixel and keeps the one focused component. Picking gathers the placements of
 * each root canvas, tests them from last to first and compares the winners across canvases. Begin
 * hooks up the drawing, and End unhooks it and empties the shared state.
 */
#include "engine/interface/Ui.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasMesh.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/PointerRouter.h"
#include "engine/interface/controls/Control.h"
#include "engine/interface/layout/Layout.h"
#include "engine/interface/text/GlyphAtlas.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"

namespace {

PointerRouter router;
Ref<Component> focused;
Listener drawing;

void AddCanvases(DrawList& list) {
    for (Canvas* canvas : Canvas::Running())
        if (canvas->IsSeenBy(list.camera) && canvas->IsRoot())
            canvas->UpdatedMesh().AddTo(list, canvas->transform->LocalToWorld());
}

// The point comes twice because the window is tested in the canvas's space and the graphic in its
// own.
bool Takes(const Placement& placement, Vec3 world, Vec2 inCanvas) {
    const Graphic& graphic = *placement.graphic;
    if (!graphic.takesPointer || !placement.blocksPointer ||
        (placement.window && !placement.window->Contains(inCanvas)))
        return false;
    // What is scaled to nothing has no inside.
    const Vec4* axes = placement.toCanvas.columns;
    // The products are equal when the graphic has no area: a scale of (0, 1) gives 0 * 1 against 0
    // * 0. ToLocal is then not called.
    return axes[0].x * axes[1].y != axes[0].y * axes[1].x && graphic.IsHit(graphic.transform->ToLocal(world).XY());
}

std::optional<Placement> TopmostAt(const Canvas& canvas, Vec2 pixel) {
    const std::optional<Vec3> world = canvas.IsInSight() ? canvas.ScreenToWorld(pixel) : std::nullopt;
    if (!world)
        return std::nullopt;
    // Static, so its memory serves the next call too; the hit is therefore returned as a copy.
    static std::vector<Placement> placements;
    GatherPlacements(canvas, placements);
    const Vec2 inCanvas = canvas.transform->ToLocal(*world).XY();
    for (auto placement = placements.rbegin(); placement != placements.rend(); ++placement)
        if (Takes(*placement, *world, inCanvas))
            return *placement;
    return std::nullopt;
}

/// As they are drawn: overlays over all cameras, those by their order.
float DepthOf(const Canvas& canvas) {
    if (canvas.IsOverlay())
        return infinity;
    return canvas.camera ? canvas.camera->order : -infinity;
}

void TellFocus(const Ref<Component>& component, bool gained) {
    if (const Ref<Control> control = component.As<Control>()) {
        control->RefreshState();
        control->Guarded("OnKeyboardFocus", [&] { control->OnKeyboardFocus(gained); });
    }
}

} // namespace

void Ui::LayoutNow() {
    // Fit goes before CatchUp, so that layouts it affects are done in the same call.
    for (Canvas* canvas : Canvas::Running())
        canvas->Fit();
    Layout::CatchUp();
}

void Ui::LayoutNow(const Ref<RectTransform>& rect) {
    rect->MarkLayoutChanged();
    LayoutNow();
}

void Ui::Focus(const Ref<Component>& component) {
    if (focused == component)
        return;
    // The new focus is stored before the old control is told, because its RefreshState asks
    // Ui::Focused and must no longer find itself there.
    TellFocus(std::exchange(focused, component), false);
    // The old control's hook may have moved the focus on. In that case the nested call has already
    // told the right one.
    if (focused == component)
        TellFocus(component, true);
}

Ref<Component> Ui::Focused() {
    return focused;
}

bool Ui::IsOver(const Touch& touch) {
    return static_cast<bool>(GraphicAt(touch.position));
}

Ref<Graphic> Ui::GraphicAt(Vec2 pixel) {
    Graphic* topmost = nullptr;
    std::pair topmostRank{-infinity, std::numeric_limits<int>::min()};
    for (const Canvas* canvas : Canvas::Running()) {
        const std::optional<Placement> hit = canvas->IsRoot() ? TopmostAt(*canvas, pixel) : std::nullopt;
        if (!hit)
            continue;
        // Depth decides first, then the order within the canvas: camera order 3 with placement 0
        // beats camera order 2 with placement 9. On a tie the later canvas wins.
        if (const std::pair rank{DepthOf(*canvas), hit->order}; rank >= topmostRank) {
            topmost = hit->graphic;
            topmostRank = rank;
        }
    }
    return topmost;
}

std::optional<Vec2> Ui::ScreenToLocal(const RectTransform& rect, Vec2 pixel) {
    const Canvas* canvas = Canvas::RootOf(rect);
    const std::optional<Vec3> world = canvas ? canvas->ScreenToWorld(pixel) : std::nullopt;
    return world ? std::optional(rect.ToLocal(*world).XY()) : std::nullopt;
}

// Goes by the middle, not the pivot: 100 by 40 with its pivot at the lower left gives (50, 20).
// Without a root canvas the world position stands in for the pixel.
Vec2 Ui::ScreenCentre(const RectTransform& rect) {
    const Vec2 centre = rect.Local().Centre();
    const Vec3 world = rect.ToWorld({centre.x, centre.y, 0});
    const Canvas* canvas = Canvas::RootOf(rect);
    return canvas ? canvas->WorldToScreen(world) : world.XY();
}

void Ui::Begin() {
    drawing = Render::collecting.Add(AddCanvases);
}

void Ui::SendPointerEvents() {
    router.SendEvents();
}

void Ui::End() {
    Render::collecting.Remove(drawing);
    router = {};
    // Cleared directly, so the control that had the focus is not told.
    focused = nullptr;
    Layout::Reset();
    GlyphAtlas::Shared().Clear();
}
