#pragma once

#include "core/actions/ActionExtensions.h"

#include <vector>

namespace Tessaly {

class ActionQueue;

/// One timed step: it turns its elapsed time into an eased progress and applies that to its target.
class Action : public ActionExtensions {
public:
    virtual ~Action() = default;

    /// True when the step has completed. Time left over is dropped.
    bool Tick(float dt);
    void Reset();
    /// Makes the whole queue run `repeatCount` times in all; 0 is without end.
    void Repeat(int repeatCount = 0);
    ActionLink AddAction(std::unique_ptr<Action> next) override;

    Ref<SceneObject> target;
    EasingType easingType = LINEAR;
    float duration = 0;

protected:
    /// On the first tick of each run.
    virtual void Activate() {}
    virtual void UpdateAction(float /*t*/) {}
    /// Else it runs with an empty target, too.
    virtual bool NeedsTarget() const { return true; }

private:
    friend class ActionQueue;

    ActionQueue* queue = nullptr;
    bool activated = false;
    float elapsed = 0;
};

/// Steps that run one after the other. Only one advances in a pass, so even a step without length takes a whole one.
class ActionQueue : public std::enable_shared_from_this<ActionQueue> {
public:
    /// Advances the newest queue first and drops the finished. Steps may add to the list and clear it meanwhile.
    static void UpdateQueues(std::vector<std::shared_ptr<ActionQueue>>& queues, float dt);

    ActionLink AddAction(std::unique_ptr<Action> action);
    /// True when the queue has finished.
    bool UpdateQueue(float dt);
    void Reset();
    float GetTotalDuration() const;

    bool repeat = false;
    int repeatCount = 0;

private:
    std::vector<std::unique_ptr<Action>> actions;
    std::size_t currentAction = 0;
    int runCount = 0;
};

} // namespace Tessaly
