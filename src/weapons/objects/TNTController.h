#pragma once

#include "weapons/objects/DropController.h"

/// The crate of dynamite: it goes off at its owner's second press, when its time is up, or when a person drives into
/// it. Bots drive through it.
class TNTController : public DropController {
public:
    static void Describe(Description<TNTController>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;
    void ActivatePhase2() override;

    float lifeTime = 10;
    /// Seconds in which it spares its owner.
    float ignoreCollisionTime = 1;

protected:
    void OnSpawn() override;
    void UpdateFixedLogic() override;
    float PickYaw() const override;

private:
    void Explode();

    /// Runs on the owner's device only.
    float lifeTimer = 0;
};
