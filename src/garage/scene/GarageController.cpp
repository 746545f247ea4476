#include "garage/scene/GarageController.h"

#include "core/actions/ActionHandler.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "garage/drivers/CharacterSelector.h"
#include "garage/karts/GarageKartController.h"
#include "garage/karts/KartSelector.h"
#include "garage/scene/GarageCameraController.h"
#include "garage/scene/RotationController.h"
#include "kart/physics/PartHelper.h"
#include "presentation/cosmetics/KartTrail.h"

namespace {

/// Until the menu's background has covered the place.
constexpr float fadeTime = 0.36f;

} // namespace

void GarageController::Describe(Description<GarageController>& d) {
    d.Field("garageRoot", &GarageController::garageRoot, Mark::Required);
    d.Field("garageCamera", &GarageController::garageCamera, Mark::Required);
    d.Field("kartRoot", &GarageController::kartRoot, Mark::Required);
    d.Field("charRoot", &GarageController::charRoot, Mark::Required);
    d.Field("kartSelector", &GarageController::kartSelector, Mark::Required);
    d.Field("kartDisplay", &GarageController::kartDisplay, Mark::Required);
    d.Field("characterSelector", &GarageController::characterSelector, Mark::Required);
    d.Field("rootMoveSpeed", &GarageController::rootMoveSpeed);
    d.Field("trailMoveSpeed", &GarageController::trailMoveSpeed);
    d.Field("maxMoveDistance", &GarageController::maxMoveDistance);
}

void GarageController::OnCreate() {
    instance = this;
    garageRoot->SetActive(false);
    // While the menu loads: with all their pictures they would be a stutter later.
    PartHelper::Instance()->PartDefinitions();
}

void GarageController::Open(const std::string& menuState) {
    Log::Info("open garage");
    const bool playIntro = !garageRoot->ActiveSelf();
    isOpen = true;
    Get<Tessaly::ActionHandler>()->ClearActions();
    garageRoot->SetActive(true);
    kartSelector->ShowSelectedKart();
    Get<GarageCameraController>()->InitGarageCamera(menuState, playIntro);
}

void GarageController::Close() {
    if (std::exchange(isOpen, false))
        Get<Tessaly::ActionHandler>()->Delay(fadeTime)->Disable(garageRoot);
}

void GarageController::ShowTrail(bool shows) {
    if (std::exchange(showsTrail, shows) != shows)
        kartRoot->InParents<RotationController>()->ShowRear(shows);
}

void GarageController::OnFrame() {
    const Ref<SceneObject>& kart = kartSelector->KartObject();
    if (!kart || resetting || !garageRoot->ActiveSelf())
        return;
    const float speed = showsTrail ? trailMoveSpeed : rootMoveSpeed;
    const Vec3 next = transform->Position() + kart->transform->Forward() * speed * Time::Delta();
    const float distance = Length(next);
    if (distance < maxMoveDistance)
        transform->SetPosition(next);
    else
        Start(JumpTo(next / distance * Repeat(distance, maxMoveDistance)));
}

// A trail would draw a streak across the jump.
Routine GarageController::JumpTo(Vec3 position) {
    resetting = true;
    for (const Ref<KartTrail>& trail : kartRoot->AllInChildren<KartTrail>())
        trail->DisableTrails();
    transform->SetPosition(position);
    co_await EndOfFrame();
    for (const Ref<KartTrail>& trail : kartRoot->AllInChildren<KartTrail>())
        trail->EnableTrails();
    resetting = false;
}
