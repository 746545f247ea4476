/*
 * Carries out four weapons entirely in OnSpawn, each after the base class's own spawn step. Damage
 * and charge come from the owner's device alone, while sounds, effects, the clearing of items and
 * the boost run on every device that spawns a copy. The coin and the boost then remove themselves.
 */
#include "weapons/objects/InstantWeapons.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/PartHelper.h"
#include "net/game/MyInterpolateController.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/sound/SoundManager.h"
#include "weapons/core/Racers.h"

void HornController::Describe(Description<HornController>& d) {
    d.Field("hornRadius", &HornController::hornRadius);
}

void HornController::OnSpawn() {
    BaseSpawnable::OnSpawn();
    if (IsOwner()) {
        std::vector<std::uint32_t> hit = Racers::Within(transform->Position(), hornRadius, &GetOwner());
        // The count is logged before the list is moved into SendDamage.
        Log::Info(fmt::format("horn explosion: {}", hit.size()));
        SendDamage(std::move(hit));
    }
    PlayForOwner("ITEM_TESLA");
    // Outside the owner's branch, so each device clears its own surroundings: 20 with the default
    // radius.
    ClearItemsAround(2 * hornRadius);
}

void EMPController::OnSpawn() {
    BaseSpawnable::OnSpawn();
    SoundManager::PlaySound2D("ITEM_EMP");
    // An infinite radius lets every distance pass; the owner is left out.
    if (IsOwner())
        SendDamage(Racers::Within(transform->Position(), infinity, &GetOwner()));
}

void CoinReceiveController::Describe(Description<CoinReceiveController>& d) {
    d.Field("receiveAmount", &CoinReceiveController::receiveAmount);
}

void CoinReceiveController::OnSpawn() {
    BaseSpawnable::OnSpawn();
    if (IsOwner()) {
        // The kart's parts scale the charge: 1.5 with a factor of 1.2 gives 1.8.
        const float factor = kart->Get<KartPhysicsSettings>()->Parts().BatteryAmount;
        kart->Get<KartBatteryController>()->ReceiveCharge(receiveAmount * factor, true);
    }
    if (ParticleManager::Instance())
        ParticleManager::Instance()->CreateChargeEffect(MyInterpolateController::DrawnPlace(*kart), Vec3::zero);
    PlayForOwner("ITEM_BATTERY");
    Remove();
}

void BoostWeaponController::Describe(Description<BoostWeaponController>& d) {
    d.Field("boostLength", &BoostWeaponController::boostLength);
}

void BoostWeaponController::OnSpawn() {
    BaseSpawnable::OnSpawn();
    const float factor = kart->Get<KartPhysicsSettings>()->Parts().NitroWeaponLength;
    // Needs no owner check, because each device boosts its own copy of the kart. With a factor of
    // 1.1, 1.3 seconds become 1.43.
    kart->Get<KartBoostController>()->StartItemBoost(BoostType::ITEM, boostLength * factor);
    Remove();
}
