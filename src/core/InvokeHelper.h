#pragma once

#include "core/SingletonBehaviour.h"

namespace Tessaly {
class ActionHandler;
}

/// Runs a callback once after a delay, by the action handler on its own object.
class InvokeHelper : public SingletonBehaviour<InvokeHelper> {
public:
    /// Never in the frame of the call. It can't be cancelled and outlives scenes: capture handles, and check them.
    static void Invoke(Function<void()> callback, float delay);

private:
    void RefreshActionHandler();

    Ref<Tessaly::ActionHandler> actionHandler;
};
