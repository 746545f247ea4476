/*
 * Moves an object along a spline by `progress`, a share from 0 to 1. OnFrame adds a step, lets
 * PassEnd bring a progress that reached an end back into range, and then places the object through
 * SetPercent. OnStart calls Reset, which sets the first progress.
 */
#include "kart/track/MySplineFollower.h"

#include "engine/describe/Description.h"
#include "engine/scene/Transform.h"
#include "engine/time/Time.h"
#include "kart/track/SplineSampler.h"

void MySplineFollower::Describe(Description<MySplineFollower>& d) {
    d.Field("splineSampler", &MySplineFollower::splineSampler);
    d.Field("currentFollowMode", &MySplineFollower::currentFollowMode);
    d.Field("startPaused", &MySplineFollower::startPaused);
    d.Field("startDistance", &MySplineFollower::startDistance);
    d.Field("speed", &MySplineFollower::speed);
    d.Field("rotate", &MySplineFollower::rotate);
    d.Field("autoReset", &MySplineFollower::autoReset);
    d.Field("direction", &MySplineFollower::direction);
    d.Method("Pause", &MySplineFollower::Pause);
    d.Method("Resume", &MySplineFollower::Resume);
    d.Method("Reset", &MySplineFollower::Reset);
}

void MySplineFollower::Reset() {
    progress = startDistance;
    // A reset doesn't wake a follower that is already stopped; only Resume does.
    isStopped = isStopped || startPaused;
    SetPercent(progress);
}

void MySplineFollower::SetPercent(float percent) {
    const MySplineResult place = splineSampler->Evaluate(percent);
    transform->SetPosition(place.GetPosition());
    if (rotate)
        transform->SetRotation(place.GetRotation());
}

void MySplineFollower::OnFrame() {
    // On a spline without length every step would be endless.
    if (isStopped || splineSampler->SplineLength() <= 0)
        return;
    const bool isForward = direction == Direction::Forward;
    // At 5 metres a second on a spline of 100 metres, a frame of 0.1 seconds adds 0.005.
    progress += speed / splineSampler->SplineLength() * Time::Delta() * (isForward ? 1.0f : -1.0f);
    if (isForward ? progress >= 1 : progress <= 0)
        PassEnd();
    SetPercent(progress);
}

void MySplineFollower::PassEnd() {
    const bool isForward = direction == Direction::Forward;
    switch (currentFollowMode) {
    case FollowMode::PingPong:
        // The overshoot is reflected: 1.03 forwards becomes 0.97, and -0.03 backwards becomes
        // 0.03.
        progress = Clamp01(isForward ? 2 - progress : -progress);
        direction = isForward ? Direction::Backward : Direction::Forward;
        break;
    case FollowMode::Loop:
        // Keeps the overshoot: 1.2 forwards becomes 0.2, and -0.2 backwards becomes 0.8.
        progress -= isForward ? Ceil(progress) - 1 : Floor(progress);
        break;
    case FollowMode::Once:
        progress = Clamp01(progress);
        isStopped = true;
        // The follower then waits at the start, since Reset leaves it stopped.
        if (autoReset)
            Reset();
        break;
    }
}
