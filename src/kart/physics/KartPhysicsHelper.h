#pragma once

#include "core/ExtendedBehaviour.h"
#include "engine/math/Vectors.h"

class DriftController;
class KartPhysicsController;
class MultiplayerCar;

/// Runs one kart's share of a step for KartCollisionManager, and remembers where the kart began it.
class KartPhysicsHelper : public ExtendedBehaviour {
public:
    void OnCreate() override;

    /// Wheels, drift rules and the first half of the motion model.
    void PhysicsStep(float dt);
    void FinalMove(float dt);
    void FinalMoveSimple(float dt);
    /// All that is left to do for a kart that another device moves.
    void MultiplayerUpdate(float dt);

    Vec3 GetTarget(float seconds) const { return kartPositionFrom + kartVelocity * seconds; }

    /// Neither bumps nor is bumped.
    bool ignoreCollision = false;
    Ref<KartPhysicsController> kartPhysics;
    Ref<MultiplayerCar> multiplayerCar;
    Ref<DriftController> driftController;
    Vec3 kartVelocity;
    Vec3 kartPositionFrom;
};
