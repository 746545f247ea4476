/*
 * Takes a pick-up through its cycle of idling, flying, being hidden and coming back. Collect
 * starts collectTimer; FlyIntoKart ends it and starts resetTimer if RespawnSeconds gives a value;
 * WaitForRespawn ends that one. ManualUpdate drives all three stages, and subclasses shape them
 * through the virtual methods.
 */
#include "weapons/pickups/FlyingCollectable.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/render/Render.h"
#include "engine/render/Renderer.h"
#include "net/game/MyInterpolateController.h"
#include "presentation/effects/ParticleManager.h"
#include "race/core/GameManager.h"

namespace {

/// Beyond it a pick-up is a few pixels, and a track has a hundred of them to ask whether they are seen.
constexpr float farthestTurning = 120;

/// Where the camera flies through it, as after the finish, it would fill the picture.
float DensityAt(float distance) {
    // At a distance of 1.9 the density is (1.9 - 1.3) / (2.5 - 1.3) = 0.5.
    constexpr float gone = 1.3f, whole = 2.5f;
    return InverseLerp(gone, whole, distance);
}

} // namespace

void FlyingCollectable::Describe(Description<FlyingCollectable>& d) {
    d.Base<BaseCollectable>();
    d.Field("rotateSpeed", &FlyingCollectable::rotateSpeed);
}

void FlyingCollectable::OnStart() {
    BaseCollectable::OnStart();
    // A random start keeps neighbouring pick-ups from turning in step.
    angle = static_cast<float>(Random::looks.Int(0, 360));
    renderer = modelRoot->InChildren<Renderer>(Inactive::Include);
}

void FlyingCollectable::RehearseFading() const {
    constexpr float faded = 0.5f;
    Render::Rehearse(*modelRoot->object, faded);
}

void FlyingCollectable::Collect(const Ref<SceneObject>& collector) {
    ShowShadow(false);
    Get<Collider>()->SetEnabled(false);
    // As a child of the collector it moves along with the kart, and the flight's target can be a
    // fixed point in the kart's space.
    object->SetParent(collector);
    collectTimer = 0;
}

void FlyingCollectable::ManualUpdate(float deltaTime, Vec3 eye) {
    // This has to come before the check for an active object, because a pick-up that waits is
    // inactive and would otherwise never count down.
    if (resetTimer && GameManager::gameType != GameType::TIME_TRIAL)
        WaitForRespawn(deltaTime);
    if (!object->ActiveInHierarchy())
        return;
    if (collectTimer) {
        FlyIntoKart(deltaTime);
        return;
    }
    const float distance = Distance(transform->Position(), eye);
    if (distance < farthestTurning && renderer && renderer->IsVisible()) {
        renderer->density = DensityAt(distance);
        Idle(deltaTime);
    }
}

void FlyingCollectable::Idle(float deltaTime) {
    angle = Repeat(angle + rotateSpeed * deltaTime, 360);
    modelRoot->SetLocalEuler({0, angle, 0});
}

void FlyingCollectable::FlyIntoKart(float deltaTime) {
    const Flight flight = GetFlight();
    // With a step of 0.02 s this covers 0.3 of the way that is left, so the flight is fast at
    // first and slows near the target.
    transform->SetLocalPosition(Lerp(transform->LocalPosition(), flight.target, deltaTime * 15));
    modelRoot->SetLocalScale(Lerp(modelRoot->LocalScale(), Vec3::zero, deltaTime * 5));
    *collectTimer += deltaTime;
    // With steps of 0.02 s and the default 0.05 s, the timer reads 0.02, 0.04 and 0.06, so the
    // third step ends the flight.
    if (*collectTimer <= flight.seconds)
        return;
    // The arrival effect comes first, while the pick-up is still a child of the kart: overrides
    // look up the root or the parent to place it.
    OnArrived();
    object->SetActive(false);
    collectTimer.reset();
    resetTimer = RespawnSeconds();
}

void FlyingCollectable::OnArrived() {
    if (const Ref<ParticleManager>& effects = ParticleManager::Instance())
        effects->CreateChargeEffect(MyInterpolateController::DrawnPlace(*object->Root()), Vec3::zero);
}

void FlyingCollectable::WaitForRespawn(float deltaTime) {
    *resetTimer -= deltaTime;
    if (*resetTimer > 0)
        return;
    resetTimer.reset();
    Get<Collider>()->SetEnabled(true);
    Respawn();
}
