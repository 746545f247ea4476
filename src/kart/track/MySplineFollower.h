#pragma once

#include "engine/scene/Component.h"

class SplineSampler;

/// Moves its object along a spline at an even speed: it carries moving obstacles.
class MySplineFollower : public Component {
public:
    enum class FollowMode { Once, Loop, PingPong };
    enum class Direction { Forward, Backward };

    static void Describe(Description<MySplineFollower>& d);

    Ref<SplineSampler> splineSampler;
    FollowMode currentFollowMode = FollowMode::Loop;
    bool startPaused = false;
    /// A percent of the spline.
    float startDistance = 0;
    /// Metres a second.
    float speed = 1;
    /// Whether the object turns with the spline.
    bool rotate = true;
    /// In the mode `Once`: jumps back to the start on reaching the end.
    bool autoReset = false;
    Direction direction = Direction::Forward;

    float Progress() const { return progress; }
    bool IsStopped() const { return isStopped; }
    void Pause() { isStopped = true; }
    void Resume() { isStopped = false; }
    /// Back to the start; stopped if it starts paused.
    void Reset();
    /// Only places the object.
    virtual void SetPercent(float percent);

    void OnStart() override { Reset(); }
    void OnFrame() override;

private:
    void PassEnd();

    float progress = 0;
    bool isStopped = false;
};
