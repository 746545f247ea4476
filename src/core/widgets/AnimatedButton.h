#pragma once

#include "engine/interface/controls/Button.h"

class Graphic;

/// The button of every menu and of the race display: it shrinks and darkens while it is pressed.
class AnimatedButton : public Button {
public:
    /// A look that the button goes over to, in `time` seconds.
    struct ButtonState {
        float scale = 1;
        Color color;
        float time = 0;
    };

    static constexpr ButtonState normalState{1, Color::white, 0.025f};
    static constexpr ButtonState pressedState{0.95f, {0.65f, 0.65f, 0.7f, 1}, 0.035f};

    /// Every click of an interactable animated button.
    static inline Event<> OnButtonClick;
    /// While it is set, no other button reacts. Its own release clears it.
    static inline Ref<AnimatedButton> ForcedButton;

    bool ignoreForcedButton = false;
    // Both are the button's own rectangle unless given.
    Ref<RectTransform> colorRoot;
    Ref<RectTransform> scaleRoot;
    bool ignoreScale = false;

    AnimatedButton();
    static void Describe(Description<AnimatedButton>& d);

    /// Records the graphics under `colorRoot` with their colours. Call it again after changing them.
    void LoadColorStates();
    void SetAsForced() { ForcedButton = this; }
    static void ResetForced() { ForcedButton = nullptr; }
    /// Replaces any earlier one. The next click runs it, even if the button isn't interactable.
    void AddOneTimeAction(Function<void()> action) { oneTimeAction = std::move(action); }
    void RemoveOneTimeAction() { oneTimeAction = nullptr; }
    void ChangeState(const ButtonState& look, bool pointerUp);
    /// Gives the recorded graphics the colour of the state that the button is going to, at once.
    void ApplyColor() { TintGraphics(stateTo.color); }

    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override;
    void OnDisable() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;

private:
    struct ColorState {
        Ref<Graphic> graphic;
        Color originalColor;
    };

    bool IsAnotherForced() const;
    void ShowTransition(float share);
    void TintGraphics(Color tint);

    ButtonState stateFrom = normalState;
    ButtonState stateTo = normalState;
    bool animate = false;
    float animateTimer = 0;
    std::vector<ColorState> colorStates;
    Function<void()> oneTimeAction;
};
