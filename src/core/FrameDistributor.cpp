/*
 * Keeps three lists of methods and asks each entry whether the current frame is its turn.
 * `OnFrame` advances the shared count and `OnLateFrame` reuses it, so both see the same number,
 * while fixed steps go by the engine's frame.
 */
#include "core/FrameDistributor.h"

#include "engine/time/Time.h"

void FrameDistributor::OnFixedStep() {
    RunDue(fixedMethods, Time::Frame());
}

void FrameDistributor::OnFrame() {
    RunDue(updateMethods, ++updateFrameCount);
}

void FrameDistributor::OnLateFrame() {
    RunDue(lateUpdateMethods, updateFrameCount);
}

void FrameDistributor::Clear() {
    fixedMethods.clear();
    updateMethods.clear();
    lateUpdateMethods.clear();
}

bool FrameDistributor::DistributedMethod::IsDue(int frame) const {
    // With interval 3, entries numbered 4 and 5 run in frames 2, 5, 8 and 1, 4, 7. Interval 0
    // skips the division and is due just when the sum is 0.
    const int turn = frame + updateDistribution;
    return (updateInterval == 0 ? turn : turn % updateInterval) == 0;
}

Event<>& FrameDistributor::Append(Methods& methods, int interval) {
    // A deque leaves its elements in place when it grows at the end, so an event that is being
    // raised survives a registration from within.
    methods.push_back({updateDistCounter++, interval});
    return methods.back().methodCall;
}

// By index: a method may register more, which then belong to the same pass.
void FrameDistributor::RunDue(const Methods& methods, int frame) {
    for (std::size_t i = 0; i < methods.size(); ++i)
        if (methods[i].IsDue(frame))
            methods[i].methodCall.Raise();
}
