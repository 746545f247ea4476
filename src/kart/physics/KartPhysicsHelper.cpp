/*
 * Runs one kart's step as a fixed sequence of calls on its controllers: the ride on moving ground
 * first, then wheels, drift and motion, with the final move as a separate call after them.
 */
#include "kart/physics/KartPhysicsHelper.h"

#include "kart/physics/DriftController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/WheelController.h"
#include "net/game/MultiplayerCar.h"

void KartPhysicsHelper::OnCreate() {
    kartPhysics = Get<KartPhysicsController>();
    multiplayerCar = Get<MultiplayerCar>();
    driftController = Get<DriftController>();
}

void KartPhysicsHelper::PhysicsStep(float dt) {
    kartPhysics->RideMovingGround();
    // Read before the motion and paired with the velocity read after it, so GetTarget(0.1) is this
    // point plus a tenth of the new velocity.
    kartPositionFrom = transform->Position();
    for (const Ref<WheelController>& wheel : kartPhysics->wheels)
        wheel->ManualFixedUpdate();
    driftController->ManualFixedUpdate(dt);
    kartPhysics->DoPhysicsStep(dt);
    kartVelocity = kartPhysics->velocity;
}

void KartPhysicsHelper::FinalMove(float dt) {
    kartPhysics->DoFinalMove();
    kartPhysics->ManualFixedUpdate(dt);
}

void KartPhysicsHelper::FinalMoveSimple(float dt) {
    kartPhysics->DoFinalMoveSimple();
    kartPhysics->ManualFixedUpdate(dt);
}

void KartPhysicsHelper::MultiplayerUpdate(float dt) {
    kartPhysics->UpdateCollisionState(dt);
}
