/*
 * Runs chains of steps over time. `UpdateQueues` hands the elapsed time to the listed queues, a
 * queue hands it to its current step, and a completed step makes way for the next one in a later
 * pass. A queue owns its steps and each points back to it, which is how a call on a step can
 * extend or repeat the whole chain.
 */
#include "core/actions/Action.h"

namespace Tessaly {

bool Action::Tick(float dt) {
    // The flag is set even if the target is gone, so `Activate` gets one chance per run.
    if (!std::exchange(activated, true) && (target || !NeedsTarget()))
        Activate();
    elapsed += dt;
    // The target is checked again because `Activate` may have destroyed it. A duration of 0 goes
    // straight to 1, without the division.
    if (target || !NeedsTarget())
        UpdateAction(duration <= 0 ? 1 : Easing::Tick(Clamp01(elapsed / duration), easingType));
    if (elapsed < duration)
        return false;
    Reset();
    return true;
}

void Action::Reset() {
    activated = false;
    elapsed = 0;
}

void Action::Repeat(int repeatCount) {
    queue->repeat = true;
    queue->repeatCount = repeatCount;
}

ActionLink Action::AddAction(std::unique_ptr<Action> next) {
    return queue->AddAction(std::move(next));
}

void ActionQueue::UpdateQueues(std::vector<std::shared_ptr<ActionQueue>>& queues, float dt) {
    for (std::size_t i = queues.size(); i-- > 0;) {
        if (i >= queues.size())
            continue;
        // This copy keeps the queue alive while one of its own steps clears the list.
        const std::shared_ptr<ActionQueue> queue = queues[i];
        try {
            if (queue->UpdateQueue(dt))
                std::erase(queues, queue);
        } catch (...) {
            // Kept, it could throw in every pass and so starve all the older queues for good.
            std::erase(queues, queue);
            throw;
        }
    }
}

ActionLink ActionQueue::AddAction(std::unique_ptr<Action> action) {
    action->queue = this;
    return {shared_from_this(), actions.emplace_back(std::move(action)).get()};
}

bool ActionQueue::UpdateQueue(float dt) {
    if (currentAction >= actions.size())
        return true;
    if (!actions[currentAction]->Tick(dt) || ++currentAction < actions.size())
        return false;
    ++runCount;
    // With a count of 3, the first two runs start over and the third ends the queue.
    if (!repeat || (repeatCount != 0 && runCount >= repeatCount))
        return true;
    currentAction = 0;
    return false;
}

void ActionQueue::Reset() {
    currentAction = 0;
    runCount = 0;
    for (const std::unique_ptr<Action>& action : actions)
        action->Reset();
}

float ActionQueue::GetTotalDuration() const {
    float total = 0;
    for (const std::unique_ptr<Action>& action : actions)
        total += action->duration;
    return total;
}

} // namespace Tessaly
