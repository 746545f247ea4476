/*
 * Shows a press by scaling one root and tinting the graphics below another. Pointer events only
 * choose the next state; `OnLateFrame` moves the look there over that state's time and then rests.
 * The tint multiplies the colours recorded at the start, so graphics that weren't recorded keep
 * theirs.
 */
#include "core/widgets/AnimatedButton.h"

#include "engine/describe/Description.h"
#include "engine/interface/Graphic.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

AnimatedButton::AnimatedButton() {
    pressedTint = Color::white;
}

void AnimatedButton::Describe(Description<AnimatedButton>& d) {
    d.Base<Button>();
    d.Field("ignoreForcedButton", &AnimatedButton::ignoreForcedButton);
    d.Field("colorRoot", &AnimatedButton::colorRoot);
    d.Field("scaleRoot", &AnimatedButton::scaleRoot);
    d.Field("ignoreScale", &AnimatedButton::ignoreScale);
}

void AnimatedButton::LoadColorStates() {
    colorStates.clear();
    // Inactive graphics are recorded too, so they are tinted as well; one added later is left out
    // until this runs again.
    for (const Ref<Graphic>& graphic :
         (colorRoot ? colorRoot->object : object)->AllInChildren<Graphic>(Inactive::Include))
        colorStates.push_back({graphic, graphic->GetColor()});
}

void AnimatedButton::ChangeState(const ButtonState& look, bool pointerUp) {
    // A release gets through, so a button disabled while held still returns to normal.
    if (!IsInteractable() && !pointerUp)
        return;
    // The transition starts from the former goal, even if the look hadn't reached it yet.
    stateFrom = std::exchange(stateTo, look);
    animateTimer = 0;
    animate = true;
}

void AnimatedButton::OnCreate() {
    if (!colorRoot)
        colorRoot = &GetRect();
    if (!scaleRoot)
        scaleRoot = &GetRect();
}

void AnimatedButton::OnStart() {
    LoadColorStates();
}

void AnimatedButton::OnLateFrame() {
    if (!animate)
        return;
    // Real time, so that buttons also answer while the game stands still.
    animateTimer += Time::RealDelta();
    // With a time of 0.1 and frames of 0.04 the shares are 0.4, 0.8 and 1. A time of 0 ends at
    // once, without the division.
    animate = animateTimer < stateTo.time;
    ShowTransition(animate ? animateTimer / stateTo.time : 1);
}

void AnimatedButton::OnDisable() {
    // A click that closes the button's screen leaves it no frame to grow back in.
    if (animate || GetState() == State::Pressed) {
        stateTo = normalState;
        animate = false;
        ShowTransition(1);
    }
    Button::OnDisable();
}

void AnimatedButton::OnPointerDown(const Pointer& pointer) {
    if (IsAnotherForced())
        return;
    Button::OnPointerDown(pointer);
    ChangeState(pressedState, false);
}

void AnimatedButton::OnPointerUp(const Pointer& pointer) {
    if (IsAnotherForced())
        return;
    Button::OnPointerUp(pointer);
    ChangeState(normalState, true);
    if (ForcedButton == this)
        ResetForced();
}

void AnimatedButton::OnPointerClick(const Pointer& pointer) {
    if (IsAnotherForced())
        return;
    if (IsInteractable())
        OnButtonClick.Raise();
    Button::OnPointerClick(pointer);
    // Emptied before the call, so the action runs once and may itself set the next one.
    if (const Function<void()> action = std::exchange(oneTimeAction, nullptr))
        action();
}

bool AnimatedButton::IsAnotherForced() const {
    return ForcedButton && ForcedButton != this && !ignoreForcedButton;
}

void AnimatedButton::ShowTransition(float share) {
    if (!ignoreScale && scaleRoot)
        scaleRoot->SetLocalScale(Vec3::one * Lerp(stateFrom.scale, stateTo.scale, share));
    TintGraphics(Lerp(stateFrom.color, stateTo.color, share));
}

void AnimatedButton::TintGraphics(Color tint) {
    // Starts from the recorded colour, not the current one, or tints would pile up with each
    // frame.
    for (const ColorState& recorded : colorStates)
        if (recorded.graphic)
            recorded.graphic->SetColor(tint * recorded.originalColor);
}
