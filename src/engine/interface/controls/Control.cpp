/*
 * Derives one state from the pointer, the focus and the locks. The pointer hooks set a flag and
 * call RefreshState, which compares DueState with the stored state and passes a change to OnState.
 * A canvas group's lock shows in the stored state only after the next RefreshState or OnEnable.
 */
#include "engine/interface/controls/Control.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Ui.h"

void Control::Describe(Description<Control>& d) {
    d.Field("interactable", &Control::interactable);
    d.Field("pressedTint", &Control::pressedTint);
    d.Field("disabledTint", &Control::disabledTint);
    d.Method("SetInteractable", &Control::SetInteractable);
}

void Control::SetInteractable(bool on) {
    interactable = on;
    RefreshState();
}

bool Control::IsInteractable() const {
    // Begins at the control's own object, so a group there counts too. Plain transforms are passed
    // over.
    for (const Transform* each = transform.Get(); each; each = each->Parent()) {
        const auto* rect = dynamic_cast<const RectTransform*>(each);
        if (const CanvasGroup* group = rect ? rect->GetParts().canvasGroup : nullptr; group && !group->Interactable())
            return false;
    }
    return interactable;
}

Color Control::Tint() const {
    // A whole screen that a group locks for a moment must not flicker grey.
    if (!interactable)
        return disabledTint;
    return state == State::Pressed ? pressedTint : Color::white;
}

void Control::RefreshState() {
    const State due = DueState();
    // The state is stored even while the control is off; OnEnable then reports it.
    if (std::exchange(state, due) != due && IsActiveAndEnabled())
        OnState(state);
}

void Control::SetHovered(bool over) {
    hovered = over;
    RefreshState();
}

void Control::OnEnable() {
    state = DueState();
    OnState(state);
}

void Control::OnDisable() {
    // Both flags go first, because giving up the focus calls RefreshState, which reads them.
    pressed = false;
    hovered = false;
    if (HasFocus())
        Ui::Focus({});
}

void Control::OnPointerDown(const Pointer&) {
    pressed = true;
    RefreshState();
}

void Control::OnPointerUp(const Pointer&) {
    pressed = false;
    RefreshState();
}

bool Control::HasFocus() const {
    return Ui::Focused() == this;
}

// The order of the tests is the ranking: a control both pressed and focused is Pressed.
Control::State Control::DueState() const {
    if (!IsInteractable())
        return State::Disabled;
    if (pressed)
        return State::Pressed;
    if (HasFocus())
        return State::Selected;
    return hovered ? State::Highlighted : State::Normal;
}
