#include "kart/physics/KartUpdateController.h"

#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartResetController.h"
#include "net/game/MultiplayerCar.h"
#include "presentation/characters/KartCharacterController.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/KartMaterialController.h"
#include "presentation/karts/KartVisibilityController.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/karts/SimpleKartShadowController.h"
#include "presentation/sound/KartSoundController.h"
#include "race/core/RaceController.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"

namespace {

constexpr float farthestAnimated = 100;

/// A kart need not have every part: one without a model has no looks.
template<class T, class Base>
void CallIfThere(const Ref<T>& part, void (Base::*method)()) {
    if (part)
        (part.Get()->*method)();
}

} // namespace

void KartUpdateController::Init() {
    damage = InChildren<DamageController>();
    weapon = InChildren<WeaponController>();
    boosts = InChildren<KartBoostController>();
    battery = InChildren<KartBatteryController>();
    reset = InChildren<KartResetController>();
    network = InChildren<MultiplayerCar>();
    visibility = InChildren<KartVisibilityController>();
    materials = InChildren<KartMaterialController>();
    character = InChildren<KartCharacterController>();
    visuals = InChildren<KartVisualController>();
    effects = InChildren<KartEffectsController>();
    shadow = InChildren<SimpleKartShadowController>();
    sound = InChildren<KartSoundController>(Inactive::Include);

    CallIfThere(visuals, &KartVisualController::Init);
    CallIfThere(effects, &KartEffectsController::Init);
}

bool KartUpdateController::NeedsLooks() const {
    if (!visibility)
        return false;
    const Ref<RaceController>& race = RaceController::Instance();
    const bool isRacing = race && race->raceState == RaceState::RACE;
    return !isRacing || (visibility->IsVisible() && visibility->GetDistance() < farthestAnimated);
}

void KartUpdateController::OnFixedStep() {
    damage->ManualFixedUpdate();
    boosts->ManualFixedUpdate();
    if (NeedsLooks()) {
        CallIfThere(character, &KartCharacterController::ManualFixedUpdate);
        CallIfThere(visuals, &KartVisualController::ManualFixedUpdate);
        CallIfThere(effects, &KartEffectsController::ManualFixedUpdate);
        CallIfThere(shadow, &SimpleKartShadowController::ManualFixedUpdate);
    }
    CallIfThere(network, &MultiplayerCar::ManualFixedUpdate);
}

void KartUpdateController::OnFrame() {
    if (character)
        character->SetMoving(NeedsLooks());
    battery->ManualUpdate();
    weapon->ManualUpdate();
    if (network && network->IsLocal())
        reset->ManualUpdate();
}

void KartUpdateController::OnLateFrame() {
    CallIfThere(materials, &KartMaterialController::ManualLateUpdate);
    CallIfThere(network, &MultiplayerCar::ManualLateUpdate);
    if (NeedsLooks()) {
        CallIfThere(character, &KartCharacterController::ManualLateUpdate);
        CallIfThere(visuals, &KartVisualController::ManualLateUpdate);
        CallIfThere(effects, &KartEffectsController::ManualLateUpdate);
        CallIfThere(shadow, &SimpleKartShadowController::ManualLateUpdate);
    }
    if (sound && sound->object->ActiveSelf())
        sound->ManualLateUpdate();
}
