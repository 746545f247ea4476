#include "presentation/karts/WheelEffects2.h"

#include "engine/describe/Description.h"
#include "engine/render/Material.h"
#include "engine/render/TrailRenderer.h"
#include "engine/scene/SceneObject.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/physics/WheelController.h"
#include "presentation/karts/TireVisualController.h"

namespace {

constexpr float finishedTrailSeconds = 10;

} // namespace

void WheelEffects2::Describe(Description<WheelEffects2>& d) {
    d.Field("skidTrailTemplate", &WheelEffects2::skidTrailTemplate);
    d.Field("afterAirSkidmarkFrames", &WheelEffects2::afterAirSkidmarkFrames);
}

void WheelEffects2::OnStart() {
    kartPhysics = InParents<KartPhysicsController>();
    driftController = InParents<DriftController>();
    tireVisualController = Get<TireVisualController>();
    if (!driftController)
        SetEnabled(false);
    else if (!skidTrailsDetachedParent)
        skidTrailsDetachedParent = SceneObject::CreateEmpty("Skid Trails - Detached");
}

void WheelEffects2::OnLateFrame() {
    if (!driftController->IsDrifting() || !tireVisualController->wheel->IsGrounded())
        EndSkidTrail();
    else if (IsSkidding())
        FollowTire();
    else if (++airFrameTimer >= afterAirSkidmarkFrames)
        StartSkidTrail();
}

Vec3 WheelEffects2::ContactPoint() const {
    return tireVisualController->GetTirePositionLocal({0, -0.9f * tireVisualController->tireRadius, 0});
}

void WheelEffects2::StartSkidTrail() {
    airFrameTimer = 0;
    skidTrail = SceneObject::Create(skidTrailTemplate, ContactPoint(), kartPhysics->transform->Rotation());
    if (const Ref<SurfaceDef>& surface = tireVisualController->wheel->wheelData.GetSurfaceDef())
        currentSurface = surface;
    if (currentSurface && currentSurface->tireMarkMaterial)
        skidTrail->Get<TrailRenderer>()->shared = {currentSurface->tireMarkMaterial};
}

void WheelEffects2::FollowTire() {
    skidTrail->transform->SetPose(ContactPoint(), kartPhysics->transform->Rotation());

    // Oil and the like stay on the tyre, and so does their mark.
    const bool sticks = currentSurface && currentSurface->overrideSurface && kartPhysics->HasOverrideSurface();
    const Ref<SurfaceDef>& surface = tireVisualController->wheel->wheelData.GetSurfaceDef();
    if (surface && surface != currentSurface && !sticks)
        EndSkidTrail();
}

void WheelEffects2::EndSkidTrail() {
    if (!IsSkidding())
        return;
    const Ref<SceneObject> finished = std::exchange(skidTrail, {});
    finished->SetParent(skidTrailsDetachedParent, Keep::World);
    finished->DestroyAfter(finishedTrailSeconds);
}
