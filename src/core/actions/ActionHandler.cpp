/*
 * Feeds time to two separate lists of queues, one on each frame and one on each fixed step. A step
 * added to the handler gets a queue of its own and so runs beside the others, while steps chained
 * to the returned link wait their turn.
 */
#include "core/actions/ActionHandler.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"

namespace Tessaly {

void ActionHandler::Describe(Description<ActionHandler>& d) {
    d.Field("UseUnscaledTime", &ActionHandler::UseUnscaledTime);
    d.Field("UseClampedTime", &ActionHandler::UseClampedTime);
}

void ActionHandler::OnFrame() {
    constexpr float longestClampedFrame = 0.03333f;
    dt = UseUnscaledTime ? Time::RealDelta() : Time::Delta();
    // A frame of 0.2 seconds then advances the steps by only 0.03333, so they end later than the
    // clock says.
    if (UseClampedTime)
        dt = Clamp(dt, 0.0f, longestClampedFrame);
    ActionQueue::UpdateQueues(Actions, dt);
}

void ActionHandler::OnFixedStep() {
    ActionQueue::UpdateQueues(FixedActions, Time::FixedStep());
}

ActionLink ActionHandler::AddAction(std::unique_ptr<Action> action) {
    return AddQueue(std::make_shared<ActionQueue>())->AddAction(std::move(action));
}

ActionLink ActionHandler::AddFixedAction(std::unique_ptr<Action> action) {
    return AddFixedQueue(std::make_shared<ActionQueue>())->AddAction(std::move(action));
}

std::shared_ptr<ActionQueue> ActionHandler::AddQueue(std::shared_ptr<ActionQueue> queue) {
    return Actions.emplace_back(std::move(queue));
}

std::shared_ptr<ActionQueue> ActionHandler::AddFixedQueue(std::shared_ptr<ActionQueue> queue) {
    return FixedActions.emplace_back(std::move(queue));
}

// A step may call this: `UpdateQueues` holds on to the running queue until its tick is over.
void ActionHandler::ClearActions() {
    Actions.clear();
    FixedActions.clear();
}

} // namespace Tessaly
