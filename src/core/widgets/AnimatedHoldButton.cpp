/*
 * Counts how long the pointer stays down and turns a long enough press into onHoldPress.
 * OnPointerDown starts the count, OnFrame advances it, and a release, an exit, a click or hiding
 * ends it by clearing isTapping. currentTapTime outlives that, so OnPointerClick can still tell a
 * short tap from a finished hold.
 */
#include "core/widgets/AnimatedHoldButton.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/time/Time.h"

void AnimatedHoldButton::Describe(Description<AnimatedHoldButton>& d) {
    d.Base<AnimatedButton>();
    d.Field("holdTime", &AnimatedHoldButton::holdTime);
    d.Field("onHoldPress", &AnimatedHoldButton::onHoldPress);
    d.Field("fillImage", &AnimatedHoldButton::fillImage);
}

void AnimatedHoldButton::OnFrame() {
    ShowProgress();
    if (!isTapping)
        return;
    currentTapTime += Time::Delta();
    if (currentTapTime <= holdTime)
        return;
    isTapping = false;
    // A second time in this frame, now with isTapping cleared, so that listeners of onHoldPress
    // find the fill empty.
    ShowProgress();
    ChangeState(normalState, true);
    onHoldPress.Raise();
}

void AnimatedHoldButton::OnDisable() {
    // It won't hear the release, and would go on counting when it is next shown.
    isTapping = false;
    AnimatedButton::OnDisable();
}

void AnimatedHoldButton::OnPointerDown(const Pointer& pointer) {
    AnimatedButton::OnPointerDown(pointer);
    if (!ForcedButton) {
        currentTapTime = 0;
        isTapping = true;
    }
}

void AnimatedHoldButton::OnPointerUp(const Pointer& pointer) {
    AnimatedButton::OnPointerUp(pointer);
    isTapping = false;
}

void AnimatedHoldButton::OnPointerExit(const Pointer&) {
    isTapping = false;
}

void AnimatedHoldButton::OnPointerClick(const Pointer& pointer) {
    isTapping = false;
    // After a finished hold the time is above holdTime, and the release brings no click.
    if (currentTapTime < holdTime)
        AnimatedButton::OnPointerClick(pointer);
}

void AnimatedHoldButton::ShowProgress() {
    if (fillImage)
        fillImage->SetFill(isTapping ? InverseLerp(0, holdTime, currentTapTime) : 0);
}
