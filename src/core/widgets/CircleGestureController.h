#pragma once

#include "engine/base/Event.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// Notices circles that are drawn on the screen in one stroke. Its owner calls both methods each frame.
class CircleGestureController : public Component {
public:
    Event<> OnGestureDone;
    int circleCountRequired = 3;

    static void Describe(Description<CircleGestureController>& d);

    /// Notes where the pointer is.
    void UpdateGesture();
    /// Judges the points that have been noted.
    void CheckIfDone();

private:
    void StartOver();

    std::vector<Vec2> gestureDetector;
    int gestureCount = 0;
};
