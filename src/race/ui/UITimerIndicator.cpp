/*
 * Drives two gauges that repeat: one fills an image, the other turns a pointer across a range. In
 * both, Set restarts the timer and gives the length of a round, and OnLateFrame advances it and
 * starts over at the end. That length has to be above zero, since both divide by it.
 */
#include "race/ui/UITimerIndicator.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/render/Debug.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

#include <fmt/format.h>

void UITimerIndicator::OnLateFrame() {
    timer += Time::Delta();
    const float share = timer / targetTime;
    // Cubed, so the fill starts slowly and speeds up: at half the time it stands at 0.125.
    Get<Image>()->SetFill(share * share * share);
    if (share >= 1)
        timer = 0;
}

void UITimerIndicator::Set(float time) {
    timer = 0;
    targetTime = time;
}

void UIRangeIndicator::Describe(Description<UIRangeIndicator>& d) {
    d.Field("blanker", &UIRangeIndicator::blanker, Mark::Required);
    d.Field("fill", &UIRangeIndicator::fill, Mark::Required);
    d.Field("pointer", &UIRangeIndicator::pointer);
    d.Field("pointerMinAngle", &UIRangeIndicator::pointerMinAngle);
    d.Field("pointerMaxAngle", &UIRangeIndicator::pointerMaxAngle);
    d.Field("fillMinPos", &UIRangeIndicator::fillMinPos);
    d.Field("fillMaxPos", &UIRangeIndicator::fillMaxPos);
}

void UIRangeIndicator::OnEnable() {
    pointer->SetActive(true);
}

void UIRangeIndicator::OnDisable() {
    if (pointer)
        pointer->SetActive(false);
}

void UIRangeIndicator::OnLateFrame() {
    // This timer runs from 0 to 1, whereas the one above counts seconds.
    timer += Time::Delta() / targetTime;
    TurnPointer(Lerp(pointerMinAngle, pointerMaxAngle, timer));
    if (timer >= 1)
        timer = 0;
}

void UIRangeIndicator::OnDrawDebug() {
    Debug::Label({10, 10}, fmt::format("timer: {}", timer));
}

void UIRangeIndicator::Set(float time, float start, float end) {
    blanker->SetFill(LerpUnclamped(fillMinPos, fillMaxPos, start));
    fill->SetFill(LerpUnclamped(fillMinPos, fillMaxPos, end));
    TurnPointer(0);
    timer = 0;
    targetTime = time;
}

void UIRangeIndicator::TurnPointer(float degrees) {
    // An angle of 0 becomes a rotation of -90, and 90 becomes -180.
    pointer->transform->SetLocalEuler({0, 0, -(degrees + 90)});
}
