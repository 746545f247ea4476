#pragma once

#include "engine/interface/RectTransform.h"
#include "engine/math/Color.h"

/// What buttons, toggles, sliders and text fields share: a state that follows the pointer and the focus.
/// In content: {"interactable", "pressedTint", "disabledTint"}.
class Control : public UiComponent {
public:
    enum class State { Normal, Highlighted, Pressed, Selected, Disabled };

    // Multiplied into all that is drawn at or below it.
    Color pressedTint{0.8f, 0.8f, 0.85f, 1};
    Color disabledTint{0.55f, 0.55f, 0.62f, 1};

    static void Describe(Description<Control>& d);

    /// Its own flag.
    bool Interactable() const { return interactable; }
    void SetInteractable(bool on);
    /// Its own flag and those of all canvas groups above it.
    bool IsInteractable() const;
    State GetState() const { return state; }
    Color Tint() const;

    // For the interface itself.
    void RefreshState();
    void SetHovered(bool over);
    virtual void OnKeyboardFocus(bool /*gained*/) {}

    void OnEnable() override;
    void OnDisable() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;

protected:
    /// Comes with every change, and when the control is enabled.
    virtual void OnState(State) {}
    bool HasFocus() const;

private:
    State DueState() const;

    bool interactable = true;
    bool pressed = false;
    bool hovered = false;
    State state = State::Normal;
};
