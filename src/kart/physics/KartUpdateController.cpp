/*
 * Finds the kart's components once in Init and then drives them from three callbacks: the fixed
 * step, the frame and the late frame. Most calls go through CallIfOn, which passes over a
 * component that is missing or disabled. NeedsLooks is asked afresh in each callback and gates the
 * character, visuals, effects and shadow, while damage, boosts, weapon, battery and network run
 * whether or not the kart is seen.
 */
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

/// A kart need not have every part: one without a model has no looks. What is switched off rests.
template<class T, class Base>
void CallIfOn(const Ref<T>& part, void (Base::*method)()) {
    // Base is deduced apart from T because a pointer to an inherited method has the type of the
    // class that declares it, which need not be the part's own.
    if (part && part->Enabled())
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
    // The sound object may be switched off at this moment and on later. It is looked up all the
    // same, and OnLateFrame checks its state each time.
    sound = InChildren<KartSoundController>(Inactive::Include);

    if (visuals)
        visuals->Init();
    if (effects)
        effects->Init();
}

// Outside the RACE state a kart with a visibility controller always gets its looks, whatever its
// distance. During the race it must be visible and nearer than farthestAnimated. Without a
// visibility controller the answer is false in every state.
bool KartUpdateController::NeedsLooks() const {
    if (!visibility)
        return false;
    const Ref<RaceController>& race = RaceController::Instance();
    const bool isRacing = race && race->raceState == RaceState::RACE;
    return !isRacing || (visibility->IsVisible() && visibility->GetDistance() < farthestAnimated);
}

void KartUpdateController::OnFixedStep() {
    CallIfOn(damage, &DamageController::ManualFixedUpdate);
    boosts->ManualFixedUpdate();
    if (NeedsLooks()) {
        CallIfOn(character, &KartCharacterController::ManualFixedUpdate);
        CallIfOn(visuals, &KartVisualController::ManualFixedUpdate);
        CallIfOn(effects, &KartEffectsController::ManualFixedUpdate);
        CallIfOn(shadow, &SimpleKartShadowController::ManualFixedUpdate);
    }
    CallIfOn(network, &MultiplayerCar::ManualFixedUpdate);
}

void KartUpdateController::OnFrame() {
    // Told in every frame, not skipped like the calls below, so that a character that goes out of
    // sight or is disabled receives a false instead of keeping its last true.
    if (character)
        character->SetMoving(character->Enabled() && NeedsLooks());
    CallIfOn(battery, &KartBatteryController::ManualUpdate);
    CallIfOn(weapon, &WeaponController::ManualUpdate);
    // Only the kart driven on this machine runs its reset logic; one without a network component
    // does not run it either.
    if (network && network->IsLocal())
        CallIfOn(reset, &KartResetController::ManualUpdate);
}

void KartUpdateController::OnLateFrame() {
    CallIfOn(materials, &KartMaterialController::ManualLateUpdate);
    CallIfOn(network, &MultiplayerCar::ManualLateUpdate);
    if (NeedsLooks()) {
        CallIfOn(character, &KartCharacterController::ManualLateUpdate);
        CallIfOn(visuals, &KartVisualController::ManualLateUpdate);
        CallIfOn(effects, &KartEffectsController::ManualLateUpdate);
        CallIfOn(shadow, &SimpleKartShadowController::ManualLateUpdate);
    }
    // Stands outside the NeedsLooks block, so a kart too far away to be animated still updates its
    // sound. The test is on the object's own active flag, not on Enabled.
    if (sound && sound->object->ActiveSelf())
        sound->ManualLateUpdate();
}
