#pragma once

#include "weapons/objects/DropController.h"

/// The bar of soap: it lies there until a kart slips on it. The device that drives that kart decides the hit.
class MineController : public DropController {
public:
    static void Describe(Description<MineController>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;

    /// Seconds in which it spares its owner.
    float ignoreCollisionTime = 1;

protected:
    void OnSpawn() override;
    void UpdateFixedLogic() override;
    float PickYaw() const override;

private:
    float lifeTimer = 0;
};
