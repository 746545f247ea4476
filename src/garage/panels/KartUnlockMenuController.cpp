#include "garage/panels/KartUnlockMenuController.h"

#include "engine/animation/Tween.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"
#include "garage/karts/GarageKartController.h"
#include "garage/karts/KartSelector.h"
#include "garage/panels/StatsViewController.h"
#include "garage/scene/GarageController.h"
#include "garage/scene/GarageDecoration.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "ui/menu/MenuStateController.h"

#include <utility>

void KartUnlockMenuController::Describe(Description<KartUnlockMenuController>& d) {
    d.Field("kartName", &KartUnlockMenuController::kartName, Mark::Required);
    d.Field("description", &KartUnlockMenuController::description, Mark::Required);
    d.Field("stats", &KartUnlockMenuController::stats, Mark::Required);
    d.Field("revealParticles", &KartUnlockMenuController::revealParticles, Mark::Required);
    d.Method("OnContinue", &KartUnlockMenuController::OnContinue);
}

void KartUnlockMenuController::OnEnable() {
    SpawnKart(std::exchange(unlockedKart, {}));
}

void KartUnlockMenuController::OnDisable() {
    // The garage is gone when the scene ends.
    if (const Ref<GarageController>& garage = GarageController::Instance(); garage && garage->kartDisplay)
        garage->kartDisplay->object->SetActive(false);
}

void KartUnlockMenuController::SpawnKart(const std::string& kartID) {
    const KartDef& kart = *KartManager::Instance()->GetKartDef(kartID);
    kartName->SetText(kart.GetLocalizedName());
    description->SetText(kart.GetLocalizedDescription());
    stats->UpdateData(kart.kartID);
    Start(Reveal(kart.kartID));
}

Routine KartUnlockMenuController::Reveal(std::string kartID) {
    constexpr float suspense = 0.4f, growingTime = 0.6f;
    constexpr int particleCount = 40;
    // Meanwhile the player's own kart leaves the stage.
    co_await Seconds(suspense);

    const KartDisplay& display = *GarageController::Instance()->kartDisplay;
    display.object->SetActive(true);
    display.SpawnKart(kartID);
    const Ref<SceneObject> model = display.InChildren<KartDef>()->object;
    model->transform->SetLocalScale(Vec3::one * 0.1f);
    Tween::Scale(model, Vec3::one, growingTime, Ease::OutBack);
    SceneObject::Create(revealParticles, display.kartRoot)->Get<Particles>()->Emit(particleCount);
    OnKartUnlocked.Raise(kartID);
}

void KartUnlockMenuController::OnContinue() {
    MenuStateController::Instance()->BackInHierarchy();
    const GarageController& garage = *GarageController::Instance();
    const Ref<KartDef> presented = garage.kartDisplay->InChildren<KartDef>();
    if (!presented || garage.kartSelector->GetCurrentKart().kartID != presented->kartID)
        return;
    // The garage has selected it: one kart must not stand there twice.
    garage.kartDisplay->object->SetActive(false);
    garage.kartRoot->InParents<StateMoveController>()->Arrive();
}
