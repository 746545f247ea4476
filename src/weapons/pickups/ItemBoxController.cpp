/*
 * Gives the box its own idle motion and arrival effect in place of those of FlyingCollectable. It
 * sways while it turns, keeps its highlight facing the main camera, and bursts at the kart that
 * took it.
 */
#include "weapons/pickups/ItemBoxController.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "presentation/effects/ParticleManager.h"
#include "race/core/RaceController.h"

namespace {

constexpr float swayDegrees = 17;
constexpr float swaySpeed = 4;

} // namespace

void ItemBoxController::Describe(Description<ItemBoxController>& d) {
    d.Base<FlyingCollectable>();
    d.Field("overrideItemID", &ItemBoxController::overrideItemID);
    d.Field("highlightRoot", &ItemBoxController::highlightRoot);
}

void ItemBoxController::OnStart() {
    FlyingCollectable::OnStart();
    swayPhase = Random::looks.Float(0, 2 * pi);
    if (const Ref<Camera> main = Camera::Main())
        camera = main->transform;
    else
        Log::Error("main camera is null (ItemBoxController.Start()), " + RaceController::Whereabouts());
}

void ItemBoxController::Idle(float deltaTime) {
    // At 4 radians a second, one sway takes 2 * pi / 4, about 1.57 seconds.
    swayPhase = Repeat(swayPhase + swaySpeed * deltaTime, 2 * pi);
    angle = Repeat(angle + rotateSpeed * deltaTime, 360);
    const float sway = swayDegrees * std::sin(swayPhase);
    modelRoot->SetLocalEuler({sway, angle, sway});
    // The camera is looked up only in OnStart; if there was none, the box still turns and the
    // highlight keeps its direction.
    if (camera && highlightRoot)
        highlightRoot->LookAt(camera->Position());
}

void ItemBoxController::OnArrived() {
    // The parent is the collector by now, so the explosion is placed in the kart's space.
    if (ParticleManager::Instance())
        ParticleManager::Instance()->CreateBoxExplosion(transform->Parent(), transform->LocalPosition());
}
