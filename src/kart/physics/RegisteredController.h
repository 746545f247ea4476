#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

#include <vector>

/// Base of components that each need a live list of all the others.
class RegisteredController : public Component {
public:
    void OnCreate() final;
    void OnDestroy() final;

    /// In the order in which they came.
    static std::vector<Ref<RegisteredController>> AllControllers;
    static Event<Ref<RegisteredController>> OnControllerAdded;
    static Event<Ref<RegisteredController>> OnControllerRemoved;

    std::vector<Ref<RegisteredController>> OtherControllers;

protected:
    virtual void OnAwake() {}
    virtual void OnDestroyed() {}

private:
    static void RegisterController(Ref<RegisteredController> controller);
    static void UnregisterController(Ref<RegisteredController> controller);
    void UpdateOtherControllers(Ref<RegisteredController> changed);
};
