#pragma once

#include "weapons/core/BaseSpawnable.h"

/// Something that a kart leaves on the road. Each device settles its own copy on the ground, once; ground
/// that moves carries it along.
class DropController : public BaseSpawnable {
public:
    static void Describe(Description<DropController>& d);

    /// The ground.
    LayerMask layerMask;
    /// What is seen of it. Only this wobbles, so that the collider never has to be rebuilt.
    Ref<SceneObject> model;

protected:
    bool IsTrackedByOwner() const override { return false; }
    bool UpdateLocally() const override { return true; }
    void UpdateFixedLogic() override;

    /// Degrees by which it is turned as it settles.
    virtual float PickYaw() const { return 0; }
    void PopIn();
    /// The member whose kart has just entered; null for anything else.
    static std::shared_ptr<Player> DriverEntering(Phase phase, const Collider& other);

private:
    void Settle();

    bool init = false;
};
