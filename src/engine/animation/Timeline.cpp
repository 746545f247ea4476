/*
 * Plays a list of timed steps by moving one clock, `time`, over them. `Advance` turns a frame's
 * seconds into goals for the clock, and the walk to a goal either makes a due step's call or has
 * `ShowAt` write the target's transform. What a walk has done is kept in the steps themselves, and
 * a call may set `ended` in the middle of a walk.
 */
#include "engine/animation/Timeline.h"

#include "engine/base/Log.h"
#include "engine/scene/Transform.h"

#include <algorithm>

namespace Tween {

namespace {

using Property = Timeline::Property;

void ReadStart(Timeline::Step& step) {
    const Transform& target = *step.target;
    step.fromRotation = target.Rotation();
    if (step.property == Property::Position)
        step.from = target.Position();
    else
        step.from = step.property == Property::Scale ? target.LocalScale() : target.LocalPosition();
}

void ShowAt(Timeline::Step& step, float time) {
    if (!step.target)
        return;
    // The start is read when the step is first shown, so a move that follows another begins where
    // that one left the target. The way back returns to this same start.
    if (!std::exchange(step.begun, true))
        ReadStart(step);
    const bool over = time >= step.begin + step.seconds;
    const float way = over ? 1 : Eased(step.ease, InverseLerp(step.begin, step.begin + step.seconds, time));
    const Vec3 value = over ? step.to : LerpUnclamped(step.from, step.to, way);
    switch (step.property) {
    case Property::Position:
        return step.target->SetPosition(value);
    case Property::LocalPosition:
        return step.target->SetLocalPosition(value);
    case Property::Scale:
        return step.target->SetLocalScale(value);
    case Property::Rotation:
        return step.target->SetRotation(SlerpUnclamped(step.fromRotation, Quat::FromEuler(step.to), way));
    }
}

void CallGuarded(const Function<void()>& call) {
    try {
        call();
    } catch (...) {
        Log::CaughtException("a call of a tween sequence");
    }
}

} // namespace

void Timeline::Add(Step step) {
    length = std::max(length, step.begin + step.seconds);
    steps.push_back(std::move(step));
}

void Timeline::Adopt(Timeline& other, float begin) {
    for (Step& step : std::exchange(other.steps, {})) {
        // A step at 0.5 that is adopted from 3 on begins at 3.5.
        step.begin += begin;
        Add(std::move(step));
    }
    other.ended = true;
}

bool Timeline::Moves(const Transform& target) const {
    return std::ranges::any_of(steps, [&](const Step& step) { return step.target == &target; });
}

void Timeline::Advance(float seconds) {
    if (!pingPong || length <= 0) {
        GoForwardTo(time + seconds);
        ended |= time >= length;
        return;
    }
    // With a length of 2, a time of 1.5 and 1 second to go, the first round takes 0.5 to reach 2
    // and turns, and the second goes back to 1.5. A length of zero would turn here for ever, so it
    // is handled above.
    while (seconds > 0 && !ended) {
        const float now = std::max(time, 0.0f);
        const float toTurn = backwards ? now : length - now;
        const bool turns = seconds >= toTurn;
        if (backwards)
            GoBackTo(turns ? -1 : now - seconds);
        else
            GoForwardTo(turns ? length : now + seconds);
        backwards ^= turns;
        seconds -= toTurn;
    }
    ended |= HasLostAllTargets();
}

void Timeline::Complete() {
    GoForwardTo(length);
    ended = true;
}

void Timeline::GoForwardTo(float goal) {
    time = goal;
    for (Step& step : steps) {
        if (ended)
            return;
        // Steps stand in the order they were added, which need not be that of their begins, so a
        // later one may still be due.
        if (step.passed || step.begin > goal)
            continue;
        // Set before the call is made, so that a call which completes this timeline isn't made
        // again.
        step.passed = goal >= step.begin + step.seconds;
        if (step.call)
            CallGuarded(step.call);
        else
            ShowAt(step, goal);
    }
}

void Timeline::GoBackTo(float goal) {
    const float before = std::exchange(time, goal);
    // Walked from the last to the first, so that the earliest of several motions of one target has
    // the last word.
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
        if (step->begin > before || step->begin + step->seconds < goal)
            continue;
        step->passed = false;
        // A call has no target, so nothing happens for it on the way back.
        ShowAt(*step, goal);
    }
}

bool Timeline::HasLostAllTargets() const {
    const auto isMotion = [](const Step& step) { return !step.call; };
    const auto hasTarget = [](const Step& step) { return static_cast<bool>(step.target); };
    return std::ranges::any_of(steps, isMotion) && std::ranges::none_of(steps, hasTarget);
}

} // namespace Tween
