/*
 * Queues a delay and then the callback on the shared helper's action handler, which is looked up
 * whenever the handle is empty.
 */
#include "core/InvokeHelper.h"

#include "core/actions/ActionHandler.h"

void InvokeHelper::Invoke(Function<void()> callback, float delay) {
    InvokeHelper& helper = *Instance();
    helper.RefreshActionHandler();
    helper.actionHandler->Delay(delay)->Func(std::move(callback));
}

void InvokeHelper::RefreshActionHandler() {
    if (!actionHandler)
        actionHandler = Get<Tessaly::ActionHandler>();
}
