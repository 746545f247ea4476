#include "presentation/karts/TireVisualController.h"

#include "engine/describe/Description.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/WheelController.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "presentation/karts/TireMaterialController.h"

namespace {

constexpr float blurringSpeed = 25;

} // namespace

void TireVisualController::Describe(Description<TireVisualController>& d) {
    d.Field("tireRadius", &TireVisualController::tireRadius);
    d.Field("maxDistance", &TireVisualController::maxDistance);
    d.Field("tireModel", &TireVisualController::tireModel, Mark::Required);
}

void TireVisualController::Init() {
    if (std::exchange(init, true))
        return;
    kartPhysics = InParents<KartPhysicsController>();
    isGhost = kartPhysics->multiplayerCar && kartPhysics->multiplayerCar->GetPlayer()->IsGhost;
    renderer = tireModel->Get<MeshRenderer>();
    positionFrom = positionTo = Vec3::up * tireRadius;
    UseMaterial(false);
}

void TireVisualController::UseMaterial(bool fast) {
    fastTires = fast;
    if (const Ref<TireMaterialController>& materials = TireMaterialController::Instance(); materials && !isGhost)
        renderer->shared.at(0) = materials->GetTireMaterial(fast);
}

void TireVisualController::ManualFixedUpdate(float fixedDeltaTime) {
    if (wheel->IsGrounded())
        yPos = Lerp(yPos, HeightOfGround(), fixedDeltaTime * 10);
    else
        yPos = Lerp(yPos, -maxDistance, fixedDeltaTime * 15);
    positionFrom = positionTo;
    positionTo = Vec3::up * (Clamp(yPos, -maxDistance, maxDistance) + tireRadius);
}

float TireVisualController::HeightOfGround() const {
    const Vec3 up = kartPhysics->transformUp;
    const OptimizedRaycast::RaycastHit& ground = wheel->wheelData.hitInfo;
    float distance = 0;
    OptimizedRaycast::Raycast::RaycastPlane(transform->Position() + up, -up, ground.point, ground.normal, distance);
    return 1 - distance;
}

void TireVisualController::ManualLateUpdate() {
    steerRotation = Lerp(steerRotation, steerRotationTo, Time::Delta() * 20);
    tireModel->SetLocalPosition(Lerp(positionFrom, positionTo, Time::StepFraction()));
    tireModel->SetLocalEuler({spinRotation, steerRotation, 0});

    if (const bool fast = kartPhysics->velocityMagnitude >= blurringSpeed; fast != fastTires)
        UseMaterial(fast);
}

void TireVisualController::UpdateRotation(float rotation) {
    spinRotation = Repeat(spinRotation + rotation, 360);
}

Vec3 TireVisualController::GetTirePositionLocal(Vec3 localOffset) const {
    return transform->ToWorld(tireModel->LocalPosition() + localOffset);
}
