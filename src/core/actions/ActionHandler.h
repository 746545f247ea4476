#pragma once

#include "core/actions/Action.h"
#include "engine/scene/Component.h"

namespace Tessaly {

/// Runs queues of timed steps, each frame and each fixed step. Menus, popups and the race's display animate with it.
class ActionHandler : public Component, public ActionExtensions {
public:
    using ActionExtensions::Destroy;
    using Component::Destroy;

    static void Describe(Description<ActionHandler>& d);

    void OnFrame() override;
    void OnFixedStep() override;

    /// Each begins a new queue with `action`.
    ActionLink AddAction(std::unique_ptr<Action> action) override;
    ActionLink AddFixedAction(std::unique_ptr<Action> action);
    std::shared_ptr<ActionQueue> AddQueue(std::shared_ptr<ActionQueue> queue);
    std::shared_ptr<ActionQueue> AddFixedQueue(std::shared_ptr<ActionQueue> queue);
    /// Running steps stop where they are.
    void ClearActions();
    int GetCount() const { return static_cast<int>(Actions.size() + FixedActions.size()); }

    bool UseUnscaledTime = false;
    /// A slow frame doesn't make an animation jump.
    bool UseClampedTime = false;
    /// What the last frame's pass advanced by.
    float dt = 0;

private:
    std::vector<std::shared_ptr<ActionQueue>> Actions;
    std::vector<std::shared_ptr<ActionQueue>> FixedActions;
};

} // namespace Tessaly
