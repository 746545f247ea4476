/*
 * Looks over what is drawn on the screen's root canvases and describes each flaw with the path of
 * its object. FindFlaws hands one Inspection to each canvas in turn; it goes through the placed
 * graphics and checks texts, the controls they belong to and the layout groups around them. Flaws
 * gather in a set, so a control made of several graphics is reported once. Sizes are read as they
 * stand, so the layout must be up to date beforehand.
 */
#include "support/ScreenFlaws.h"

#include "engine/device/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Placement.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/layout/LayoutGroups.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"

#include <fmt/format.h>

#include <set>

namespace {

// Differences up to this size are let pass, so rounding isn't taken for a flaw.
constexpr float tolerance = 1.5f;
/// A line has air above and below its letters, which may stand out of the box.
constexpr float airOfALine = 0.25f;

// Whether inner lies within outer, with the tolerance granted on each side: an outer edge at 0
// still holds an inner one at -1.5.
bool Holds(const Rect& outer, const Rect& inner) {
    return inner.x >= outer.x - tolerance && inner.y >= outer.y - tolerance &&
           inner.Max().x <= outer.Max().x + tolerance && inner.Max().y <= outer.Max().y + tolerance;
}

Rect PixelsOf(const RectTransform& rect) {
    const Canvas& canvas = *Canvas::RootOf(rect);
    // Starts inside out, so the first corner sets both ends. Taking least and greatest also gives
    // the right bounds for a turned or mirrored rectangle.
    Vec2 min{infinity, infinity}, max = -min;
    for (const Vec3 corner : rect.WorldCorners()) {
        min = Min(min, canvas.WorldToScreen(corner));
        max = Max(max, canvas.WorldToScreen(corner));
    }
    return Rect::Between(min, max);
}

/// Where the letters are, in the canvas's space.
Rect InkOf(Text& text, const Matrix& toCanvas) {
    Box ink{Vec3::one * infinity, Vec3::one * -infinity};
    for (const Vec3 position : text.Built().positions)
        ink = {Min(ink.min, position), Max(ink.max, position)};
    // Transformed only after all letters are in, so the matrix is applied to one box and not to
    // each letter.
    ink = ink.Transformed(toCanvas);
    return Rect::Between(ink.min.XY(), ink.max.XY());
}

class Inspection {
public:
    explicit Inspection(const SceneObject& root) : root(root) {}

    void Inspect(const Canvas& canvas) {
        std::vector<Placement> placements;
        GatherPlacements(canvas, placements);
        for (const Placement& placement : placements) {
            Graphic& graphic = *placement.graphic;
            // What is nearly transparent is skipped, as a player wouldn't see it.
            if (!graphic.object->IsWithin(root) || placement.tint.a < 0.05f)
                continue;
            if (auto* text = dynamic_cast<Text*>(&graphic); text && !text->Letters().empty())
                InspectText(*text, placement, canvas);
            // The control is looked for upwards, so a button is found through its picture. A
            // graphic that takes no pointer, such as a plain label, doesn't lead to a check.
            if (const Ref<Control> control = graphic.InParents<Control>(); control && graphic.takesPointer)
                InspectControl(*control);
            if (const Ref<LayoutGroup> group = graphic.InParents<LayoutGroup>())
                InspectGroups(*group);
        }
    }

    std::set<std::string> flaws;

private:
    void Note(const Component& piece, std::string_view flaw) {
        flaws.insert(fmt::format("{} {}", piece.object->Path(), flaw));
    }

    void InspectText(Text& text, const Placement& placement, const Canvas& canvas) {
        // What is typed moves along behind its mask.
        if (text.InParents<TextInput>() && text.MinSize() == 0)
            return;
        const Vec2 excess = text.Extent() - text.GetRect().Size();
        // Width has only the small tolerance, but height may exceed the box by a quarter of the
        // text size: 6 for a size of 24.
        if (excess.x > tolerance || excess.y > airOfALine * text.Size())
            Note(text, fmt::format("runs out of its box: \"{}\"", text.GetText()));
        // The bounds are those of the placement's window if it has one, otherwise the whole
        // canvas.
        const Rect window = placement.window.value_or(canvas.GetRect().Local());
        // Text in a scroll view may be cut at its edge, since scrolling brings it into view.
        if (!text.InParents<ScrollView>() && !Holds(window, InkOf(text, placement.toCanvas)))
            Note(text, fmt::format("is cut: \"{}\"", text.GetText()));
    }

    void InspectControl(const Control& control) {
        const Rect pixels = PixelsOf(control.GetRect());
        const Rect screen = Rect::Between({}, Screen::Size());
        // A control that covers the whole safe area, like a backdrop to tap on, has other things
        // in front of it by design.
        const bool liesBehindAll = Holds(pixels, Screen::SafeArea());
        if (!control.IsInteractable() || liesBehindAll || IsScrolledAway(control, pixels))
            return;
        if (!Holds(screen, pixels) || !Screen::SafeArea().Contains(pixels.Centre())) {
            Note(control, "is off the screen");
            // Stops here, so a control off the screen isn't also reported as covered.
            return;
        }
        // Only the centre is tried, so something that overlaps just an edge isn't noticed.
        const Ref<Graphic> topmost = Ui::GraphicAt(pixels.Centre());
        // A hit on the control's own children counts as a hit on the control.
        if (!topmost || (!topmost->object->IsWithin(*control.object) && !IsLockOf(*topmost->object, control)))
            Note(control, topmost ? "is covered by " + topmost->object->Path() : "takes no pointer");
    }

    static bool IsLockOf(const SceneObject& cover, const Control& control) {
        // A lock is known by its exact name and by being a sibling of the control; renaming such
        // an object would make it count as a cover.
        return cover.name == "Locked" && cover.Parent() == control.object->Parent();
    }

    static bool IsScrolledAway(const Control& control, const Rect& pixels) {
        const Ref<ScrollView> view = control.InParents<ScrollView>();
        if (!view)
            return false;
        // A strip that scrolls sideways may run from beyond one edge of the screen to beyond the other.
        return !Holds(PixelsOf(view->viewport ? *view->viewport : view->GetRect()), pixels) ||
               (view->horizontal && !Holds(Screen::SafeArea(), pixels));
    }

    /// This group and those above it.
    void InspectGroups(LayoutGroup& group) {
        // A group seen before ends the climb. Nothing is lost by that, because the groups above it
        // were looked at on that first visit.
        if (!group.object->IsWithin(root) || !inspectedGroups.insert(&group).second)
            return;
        for (const Axis axis : {Axis::Horizontal, Axis::Vertical})
            if (const float excess = group.Measure(axis).least - group.GetRect().Size()[IndexOf(axis)];
                excess > tolerance)
                Note(group, fmt::format("is {:.0f} too {}", excess, axis == Axis::Horizontal ? "narrow" : "low"));
        if (const Ref<SceneObject> parent = group.object->Parent(); parent && parent->InParents<LayoutGroup>())
            InspectGroups(*parent->InParents<LayoutGroup>());
    }

    const SceneObject& root;
    std::set<const LayoutGroup*> inspectedGroups;
};

} // namespace

std::vector<std::string> FindFlaws(const SceneObject& root) {
    Inspection inspection(root);
    // Nested canvases and those placed in the world are passed over.
    for (const Canvas* canvas : Canvas::Running())
        if (canvas->IsRoot() && canvas->mode != Canvas::Mode::World)
            inspection.Inspect(*canvas);
    return {inspection.flaws.begin(), inspection.flaws.end()};
}
