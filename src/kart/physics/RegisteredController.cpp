/*
 * Maintains one static list of live controllers and gives each controller its own copy without
 * itself. Every arrival or departure changes the list first and then raises an event, upon which
 * all subscribed controllers rebuild their copies.
 */
#include "kart/physics/RegisteredController.h"

std::vector<Ref<RegisteredController>> RegisteredController::AllControllers;
Event<Ref<RegisteredController>> RegisteredController::OnControllerAdded;
Event<Ref<RegisteredController>> RegisteredController::OnControllerRemoved;

void RegisteredController::OnCreate() {
    // Subscribing comes before registering, so that the controller hears of its own arrival and
    // OtherControllers is already filled when OnAwake runs.
    OnControllerAdded.Add(this, &RegisteredController::UpdateOtherControllers);
    OnControllerRemoved.Add(this, &RegisteredController::UpdateOtherControllers);
    RegisterController(this);
    OnAwake();
}

void RegisteredController::OnDestroy() {
    // Unsubscribed first, so the leaving controller does not rebuild a list it no longer needs.
    OnControllerAdded.Remove(this, &RegisteredController::UpdateOtherControllers);
    OnControllerRemoved.Remove(this, &RegisteredController::UpdateOtherControllers);
    UnregisterController(this);
    OnDestroyed();
}

void RegisteredController::RegisterController(Ref<RegisteredController> controller) {
    AllControllers.push_back(controller);
    OnControllerAdded.Raise(controller);
}

void RegisteredController::UnregisterController(Ref<RegisteredController> controller) {
    // Must precede the event, because the handlers copy AllControllers as it stands.
    std::erase(AllControllers, controller);
    OnControllerRemoved.Raise(controller);
}

void RegisteredController::UpdateOtherControllers(Ref<RegisteredController>) {
    OtherControllers = AllControllers;
    std::erase(OtherControllers, Ref<RegisteredController>(this));
}
