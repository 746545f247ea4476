/*
 * Collects the pointer's path as spaced points and counts a circle when the path is long but ends
 * near its start. UpdateGesture feeds the points and CheckIfDone judges them, so they are called
 * in turn. Letting go drops both the points and the count, which ties all required circles to one
 * stroke.
 */
#include "core/widgets/CircleGestureController.h"

#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/input/Input.h"

namespace {

constexpr float pixelsBetweenPoints = 10;
constexpr std::size_t leastPoints = 10;

} // namespace

void CircleGestureController::Describe(Description<CircleGestureController>& d) {
    d.Field("OnGestureDone", &CircleGestureController::OnGestureDone);
    d.Field("circleCountRequired", &CircleGestureController::circleCountRequired);
    d.Method("UpdateGesture", &CircleGestureController::UpdateGesture);
    d.Method("CheckIfDone", &CircleGestureController::CheckIfDone);
}

void CircleGestureController::UpdateGesture() {
    const Pointer pointer = Input::Primary();
    if (pointer.released)
        StartOver();
    else if (pointer.held &&
             (gestureDetector.empty() || Distance(pointer.position, gestureDetector.back()) > pixelsBetweenPoints))
        gestureDetector.push_back(pointer.position);
}

void CircleGestureController::CheckIfDone() {
    if (gestureDetector.size() < leastPoints)
        return;
    Vec2 gestureSum;
    float gestureLength = 0;
    Vec2 previous;
    for (std::size_t i = 0; i + 2 < gestureDetector.size(); ++i) {
        const Vec2 segment = gestureDetector[i + 1] - gestureDetector[i];
        gestureLength += Length(segment);
        gestureSum += segment;
        // The exchange hands over the segment before this one. A negative product means a turn of
        // more than 90 degrees, which also discards the circles counted so far.
        if (Dot(segment, std::exchange(previous, segment)) < 0) {
            StartOver();
            return;
        }
    }

    // A circle is a long way that ends near its beginning.
    const int leastLength = (Screen::Width() + Screen::Height()) / 4;
    // On a screen of 1280 by 720 the path must be longer than 500 pixels and its ends less than
    // 250 apart.
    const int widestGap = (Screen::Width() + Screen::Height()) / 8;
    if (gestureLength <= static_cast<float>(leastLength) || Length(gestureSum) >= static_cast<float>(widestGap))
        return;
    // The count stays, so the next circle can follow without lifting the pointer.
    gestureDetector.clear();
    if (++gestureCount >= circleCountRequired) {
        gestureCount = 0;
        OnGestureDone.Raise();
    }
}

void CircleGestureController::StartOver() {
    gestureDetector.clear();
    gestureCount = 0;
}
