#pragma once

#include "engine/math/Quat.h"
#include "engine/scene/SceneObject.h"

namespace Tessaly {
class ActionHandler;
}

/// Something on the track that a kart picks up by driving through it, and that comes back to its place with a wobble.
class BaseCollectable : public Component {
public:
    static void Describe(Description<BaseCollectable>& d);

    void OnStart() override;
    void OnEnable() override { ShowShadow(true); }
    void OnDisable() override { ShowShadow(false); }

    virtual void Collect(const Ref<SceneObject>& collector);
    void Respawn();
    void SetActionHandler(Ref<Tessaly::ActionHandler> handler) { actionHandler = std::move(handler); }

    /// What is seen of it. Only this is turned and scaled, so that the collider never has to be rebuilt.
    Ref<Transform> modelRoot;
    Ref<SceneObject> shadow;

protected:
    void ShowShadow(bool show);

private:
    Ref<Tessaly::ActionHandler> actionHandler;
    Ref<SceneObject> homeParent;
    Vec3 homePosition;
    Quat homeRotation;
    Vec3 homeScale;
};
