/*
 * Takes a hit and plays out the stun that follows. ReceiveDamageThisClient either has the battery
 * pay or cuts the speed and starts the stun, and ManualFixedUpdate then brakes the kart until the
 * stun is over. Both share DamageTimer, which measures the gap between hits as well as the
 * progress of the stun.
 */
#include "weapons/DamageController.h"

#include "engine/base/Log.h"
#include "engine/math/Math.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/PartHelper.h"
#include "net/MultiplayerCar.h"
#include "net/Player.h"

namespace {

constexpr float secondsBetweenHits = 1.5f;
constexpr float speedKeptByHit = 0.5f;

} // namespace

Event<std::uint32_t, std::uint32_t, std::string> DamageController::OnTakeDamage;

void DamageController::OnCreate() {
    kartPhysics = Get<KartPhysicsController>();
}

std::shared_ptr<Player> DamageController::GetPlayer() const {
    return kartPhysics->multiplayerCar->GetPlayer();
}

std::uint32_t DamageController::GetPlayerID() const {
    return GetPlayer()->ID;
}

void DamageController::ReceiveDamageThisClient(std::uint32_t shooterID, std::string weaponID) {
    Log::Info("receive damage local, applying effects");
    // The timer starts at 10, so a new kart can be hit at once.
    if (DamageTimer < secondsBetweenHits)
        return;
    // Raised before the battery is asked, so listeners also hear of hits that cost charge alone.
    OnTakeDamage.Raise(shooterID, GetPlayerID(), weaponID);

    const PartEffects& parts = kartPhysics->physicsSettings->Parts();
    // A paid hit leaves DamageTimer as it was, so it gives no protection from the next one.
    if (parts.LoseEnergyInsteadOfStun && PayWithCharge(*parts.LoseEnergyInsteadOfStun))
        return;
    Get<KartBoostController>()->ClearBoosts();
    // A part that pays with energy but lacks the charge gets the plain half, even if
    // StunSetSpeedOnHit is set: 20 becomes 10.
    kartPhysics->velocity *=
        parts.LoseEnergyInsteadOfStun ? speedKeptByHit : parts.StunSetSpeedOnHit.value_or(speedKeptByHit);
    takingDamage = true;
    DamageTimer = 0;
}

// All or nothing: a share of 0.25 with a maxCharge of 100 takes 25, and too little charge takes
// none.
bool DamageController::PayWithCharge(float share) {
    const Ref<KartBatteryController> battery = Get<KartBatteryController>();
    if (battery->GetChargePercent() < share)
        return false;
    battery->RemoveCharge(share * battery->maxCharge);
    return true;
}

void DamageController::ManualFixedUpdate() {
    DamageTimer += Time::FixedStep();
    if (!takingDamage)
        return;
    const PartEffects& parts = kartPhysics->physicsSettings->Parts();
    // The factor applies at every step and so compounds. With a StunRecoverySpeed of 0.9 it is
    // 0.95 halfway through the stun, and it nears 1 at the end.
    kartPhysics->velocity *= Lerp(parts.StunRecoverySpeed, 1.0f, DamageTimer / parts.StunLength);
    takingDamage = DamageTimer < parts.StunLength;
}
