/*
 * Follows each touch as a gesture, from its beginning to its end, and sends pointer calls to the
 * objects it concerns. `Press` settles who gets the up, the click and the drags, `Drag` may take
 * the first two away again, and `Release` pays what is still owed. `FollowMouse` runs after the
 * touches and deals with hovering and the wheel.
 */
#include "engine/interface/PointerRouter.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Control.h"
#include "engine/interface/controls/ScrollView.h"

#include <algorithm>

namespace {

/// Canvas units that a press must move to become a drag.
constexpr float dragThreshold = 10;

// Ties a callback to its name and method, so that `HandlerOf` can look for it and `Send` can make
// the call.
struct PointerCall {
    Callback callback;
    const char* name;
    void (Component::*method)(const Pointer&);
};

constexpr PointerCall down{Callback::PointerDown, "OnPointerDown", &Component::OnPointerDown};
constexpr PointerCall up{Callback::PointerUp, "OnPointerUp", &Component::OnPointerUp};
constexpr PointerCall click{Callback::PointerClick, "OnPointerClick", &Component::OnPointerClick};
constexpr PointerCall leave{Callback::PointerExit, "OnPointerExit", &Component::OnPointerExit};
constexpr PointerCall beginDrag{Callback::PointerBeginDrag, "OnPointerBeginDrag", &Component::OnPointerBeginDrag};
constexpr PointerCall drag{Callback::PointerDrag, "OnPointerDrag", &Component::OnPointerDrag};
constexpr PointerCall endDrag{Callback::PointerEndDrag, "OnPointerEndDrag", &Component::OnPointerEndDrag};

Ref<SceneObject> ObjectAt(Vec2 pixel) {
    const Ref<Graphic> graphic = Ui::GraphicAt(pixel);
    return graphic ? graphic->object : nullptr;
}

/// The nearest object at or above `object` with a running component that takes one of the calls.
template<class... Calls>
Ref<SceneObject> HandlerOf(Ref<SceneObject> object, const Calls&... calls) {
    const auto takes = [&](const Component* component) {
        return component->IsActiveAndEnabled() && (component->Overrides(calls.callback) || ...);
    };
    // Climbs until some component takes one of the calls, and ends with null if none does.
    while (object && std::ranges::none_of(object->ComponentView(), takes))
        object = object->Parent();
    return object;
}

void Send(const Ref<SceneObject>& handler, const PointerCall& call, const Pointer& pointer) {
    if (handler)
        handler->Tell(call.callback, call.name, [&](Component& component) { (component.*call.method)(pointer); });
}

template<class T>
Ref<T> RunningAbove(const Ref<SceneObject>& object) {
    const Ref<T> found = object ? object->InParents<T>() : nullptr;
    // If the component found is not running, the search goes no further up.
    return found && found->IsActiveAndEnabled() ? found : nullptr;
}

} // namespace

void PointerRouter::SendEvents() {
    for (const Touch& touch : Input::Touches())
        Follow(touch);
    FollowMouse();
}

void PointerRouter::Follow(const Touch& touch) {
    if (touch.phase == TouchPhase::Held)
        return;
    if (touch.phase == TouchPhase::Began)
        gestures.push_back({.pointer = {.id = touch.id, .position = touch.position}, .start = touch.position});
    // A touch whose beginning was not seen has no gesture and is ignored.
    const auto gesture = std::ranges::find(gestures, touch.id, [](const Gesture& each) { return each.pointer.id; });
    if (gesture == gestures.end())
        return;

    // This refers into `gestures`, so nothing may be added or erased there until the erase at the
    // end.
    Pointer& pointer = gesture->pointer;
    pointer.movement = touch.position - std::exchange(pointer.position, touch.position);
    pointer.pressed = touch.phase == TouchPhase::Began;
    pointer.released = touch.phase == TouchPhase::Ended;
    pointer.held = !pointer.released;

    const Ref<SceneObject> hit = ObjectAt(touch.position);
    // The exit from the old object goes out before any press, drag or release of this frame.
    PointAt(*gesture, hit);
    if (pointer.pressed)
        Press(*gesture, hit);
    // Comes before the release, so that movement in a touch's last frame still counts as a drag.
    // At the beginning the movement is zero.
    if (pointer.movement != Vec2::zero)
        Drag(*gesture);
    if (pointer.released) {
        Release(*gesture, hit);
        gestures.erase(gesture);
    }
}

// The three handlers are looked up separately, so a button can take the click while a list above
// it takes the drags.
void PointerRouter::Press(Gesture& gesture, const Ref<SceneObject>& hit) {
    gesture.pressed = HandlerOf(hit, down, up);
    gesture.clicked = HandlerOf(hit, click);
    gesture.dragged = HandlerOf(hit, beginDrag, drag, endDrag);
    const Ref<Control> control = RunningAbove<Control>(hit);
    // A press on anything but an interactable control clears the focus.
    Ui::Focus(control && control->IsInteractable() ? control : nullptr);
    Send(gesture.pressed, down, gesture.pointer);
}

void PointerRouter::Drag(Gesture& gesture) {
    if (!gesture.dragged)
        return;
    if (!gesture.dragging) {
        // The distance is in pixels and the threshold in canvas units. At 0.5 units to a pixel, a
        // press has to move 20 pixels.
        if (Distance(gesture.start, gesture.pointer.position) * Canvas::UnitsPerPixel() < dragThreshold)
            return;
        gesture.dragging = true;
        Send(gesture.dragged, beginDrag, gesture.pointer);
        // When the drag belongs to another object, the pressed one gets its up now. Setting it to
        // null keeps `Release` from sending a second.
        if (gesture.pressed != gesture.dragged)
            Send(std::exchange(gesture.pressed, nullptr), up, gesture.pointer);
        // A click survives a drag only on the object that is dragged itself.
        if (gesture.clicked != gesture.dragged)
            gesture.clicked = nullptr;
    }
    Send(gesture.dragged, drag, gesture.pointer);
}

void PointerRouter::Release(Gesture& gesture, const Ref<SceneObject>& hit) {
    Send(gesture.pressed, up, gesture.pointer);
    // The click counts only if the pointer is let go over the same handler that was pressed.
    if (HandlerOf(hit, click) == gesture.clicked)
        Send(gesture.clicked, click, gesture.pointer);
    if (gesture.dragging)
        Send(gesture.dragged, endDrag, gesture.pointer);
    // A finished touch is over nothing, so the object it was on gets its exit.
    PointAt(gesture, nullptr);
}

void PointerRouter::PointAt(Gesture& gesture, const Ref<SceneObject>& hit) {
    // Handlers are compared, not the objects hit, so moving between two children of one handler is
    // no exit.
    const Ref<SceneObject> left = std::exchange(gesture.entered, HandlerOf(hit, leave));
    if (left != gesture.entered)
        Send(left, leave, gesture.pointer);
}

void PointerRouter::FollowMouse() {
    const bool hovering = Input::IsHovering();
    const Vec2 position = Input::Primary().position;
    const Ref<SceneObject> hit = hovering ? ObjectAt(position) : nullptr;
    mouse.pointer.position = position;
    // A press takes the mouse over as a touch of its own, which is no exit.
    if (hovering)
        PointAt(mouse, hit);
    else
        mouse.entered = nullptr;

    // The new control is stored first, then the old one is told, and then the new one. Without
    // hovering `hit` is null, which ends the hover.
    const Ref<Control> left = std::exchange(hovered, RunningAbove<Control>(hit));
    if (left && left != hovered)
        left->SetHovered(false);
    if (hovered)
        hovered->SetHovered(true);

    if (const Ref<ScrollView> list = Input::Wheel() != 0 ? RunningAbove<ScrollView>(hit) : nullptr)
        list->TurnWheel(Input::Wheel());
}
