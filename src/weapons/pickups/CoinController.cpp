/*
 * Takes a coin through spinning, flying into the kart, waiting unseen and coming back, all stepped
 * by ManualUpdate. Two optional timers hold the state: collectTimer is set during the flight and
 * resetTimer during the wait. The calls have to go on while the object is inactive, because the
 * wait is counted there.
 */
#include "weapons/pickups/CoinController.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "net/game/MyInterpolateController.h"
#include "presentation/effects/ParticleManager.h"
#include "race/core/GameManager.h"

namespace {

constexpr float flightTime = 0.05f;
constexpr float respawnTime = 0.2f;

} // namespace

void CoinController::Describe(Description<CoinController>& d) {
    d.Base<BaseCollectable>();
    d.Field("rotateSpeed", &CoinController::rotateSpeed);
}

void CoinController::OnStart() {
    BaseCollectable::OnStart();
    // A random start keeps neighbouring coins from turning in step.
    angle = static_cast<float>(Random::looks.Int(0, 360));
    renderer = modelRoot->InChildren<Renderer>();
}

// Doesn't call the base version, so its three-second delay plays no part. The collider goes off at
// once so that a coin in flight can't be collected again.
void CoinController::Collect(const Ref<SceneObject>& collector) {
    ShowShadow(false);
    Get<Collider>()->SetEnabled(false);
    object->SetParent(collector);
    collectTimer = 0;
    const Ref<MyInterpolateController> drawn = collector->Root()->InChildren<MyInterpolateController>();
    coinCollector = drawn ? drawn->transform : collector->transform;
}

void CoinController::ManualUpdate(float deltaTime) {
    // Comes before the check for an inactive object, since a waiting coin is inactive. In a time
    // trial the wait never advances and the coin stays gone.
    if (resetTimer && GameManager::gameType != GameType::TIME_TRIAL)
        WaitForRespawn(deltaTime);
    if (!object->ActiveInHierarchy())
        return;
    if (collectTimer) {
        FlyIntoKart(deltaTime);
    } else if (renderer && renderer->IsVisible()) {
        angle = Repeat(angle + rotateSpeed * deltaTime, 360);
        modelRoot->SetLocalEuler({0, angle, 0});
    }
}

void CoinController::FlyIntoKart(float deltaTime) {
    // Covers a share of what is left, 0.3 of it in a step of 0.02. The flight ends by time and not
    // by arrival.
    transform->SetLocalPosition(Lerp(transform->LocalPosition(), Vec3::zero, deltaTime * 15));
    modelRoot->SetLocalScale(Lerp(modelRoot->LocalScale(), Vec3::zero, deltaTime * 5));
    *collectTimer += deltaTime;
    if (*collectTimer <= flightTime)
        return;
    if (ParticleManager::Instance() && coinCollector)
        ParticleManager::Instance()->CreateChargeEffect(coinCollector, Vec3::zero);
    object->SetActive(false);
    collectTimer.reset();
    // Starts the wait for the respawn.
    resetTimer = 0;
}

void CoinController::WaitForRespawn(float deltaTime) {
    *resetTimer += deltaTime;
    if (*resetTimer < respawnTime)
        return;
    resetTimer.reset();
    // Collect switched the collider off separately, and Respawn only activates the object, so it
    // has to be switched on here.
    Get<Collider>()->SetEnabled(true);
    Respawn();
}
