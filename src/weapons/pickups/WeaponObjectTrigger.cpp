/*
 * Reacts to a kart that enters a zone, in three steps: OnTrigger finds the car and filters it,
 * MeetsConditions compares its weapon slot and the tutorial's progress with the settings, and Act
 * switches the target objects and may hand out a weapon.
 */
#include "weapons/pickups/WeaponObjectTrigger.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "net/game/MultiplayerCar.h"
#include "presentation/effects/ParticleManager.h"
#include "race/tutorials/WeaponTutorialHelper.h"
#include "race/ui/UIController.h"
#include "weapons/core/WeaponController.h"

void WeaponObjectTrigger::Describe(Description<WeaponObjectTrigger>& d) {
    d.Field("equipStatus", &WeaponObjectTrigger::equipStatus);
    d.Field("useStatus", &WeaponObjectTrigger::useStatus);
    d.Field("localPlayerOnly", &WeaponObjectTrigger::localPlayerOnly);
    d.Field("oneTime", &WeaponObjectTrigger::oneTime);
    d.Field("weaponToGive", &WeaponObjectTrigger::weaponToGive);
    d.Field("targetObjects", &WeaponObjectTrigger::targetObjects);
    d.Field("targetState", &WeaponObjectTrigger::targetState);
}

void WeaponObjectTrigger::OnTrigger(Phase phase, Ref<Collider> other) {
    // Any phase but Enter gives a null car, so one check below turns away both those and colliders
    // that belong to no car.
    const Ref<MultiplayerCar> car = phase == Phase::Enter ? other->InParents<MultiplayerCar>() : nullptr;
    if (!car || (localPlayerOnly && !car->IsMe()))
        return;
    if (WeaponController& slot = *car->Get<WeaponController>(); MeetsConditions(slot))
        Act(slot);
    // A kart that localPlayerOnly turns away has already left above, so it doesn't use the zone
    // up.
    if (oneTime)
        object->SetActive(false);
}

bool WeaponObjectTrigger::MeetsConditions(const WeaponController& slot) const {
    // With UNARMED the comparison on the right is false, so a slot that holds a weapon gives true
    // != false and fails.
    if (equipStatus != EquipStatus::ANY && slot.HasWeapon() != (equipStatus == EquipStatus::ARMED))
        return false;
    return useStatus == UseStatus::ANY ||
           UIController::Instance()->WeaponTutorial->FirstWeaponConsumed == (useStatus == UseStatus::USED);
}

void WeaponObjectTrigger::Act(WeaponController& slot) const {
    for (const Ref<SceneObject>& target : targetObjects)
        target->SetActive(targetState);
    // The targets are already switched here, so a kart that still holds a weapon changes the scene
    // but keeps what it has.
    if (weaponToGive.empty() || slot.HasWeapon())
        return;
    slot.ReceiveItem(weaponToGive);
    if (ParticleManager::Instance())
        ParticleManager::Instance()->CreateBoxExplosion(slot.transform, Vec3::zero);
}
