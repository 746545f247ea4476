/*
 * Keeps a charge between 0 and maxCharge and turns it into a speed factor for the listeners of
 * OnChargeChanged. ManualUpdate drains it by the frame time, while trigger contacts, damage events
 * and outside callers add or take amounts. All of these end in ChangeCharge, the one place that
 * clamps the charge and raises the event. ManualUpdate also runs down the timer that keeps one
 * coin from paying twice in quick succession.
 */
#include "kart/physics/KartBatteryController.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/PartHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "presentation/sound/SoundManager.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/ui/UIController.h"
#include "weapons/core/DamageController.h"
#include "weapons/pickups/ClockItemController.h"
#include "weapons/pickups/CoinController.h"

namespace {

// A share of maxCharge, not of what is left: with maxCharge at 10 a hit takes 3.5, so a battery at
// 3 ends up empty.
constexpr float shareLostByHit = 0.35f;
/// Laps behind the leader at which a coin is worth most.
constexpr float catchUpRange = 0.5f;

} // namespace

Event<Ref<MultiplayerCar>> KartBatteryController::OnCoinCollected;

void KartBatteryController::Describe(Description<KartBatteryController>& d) {
    d.Field("speedIncreaseMultiplier", &KartBatteryController::speedIncreaseMultiplier);
    d.Field("timeToEmptyMax", &KartBatteryController::timeToEmptyMax);
    d.Field("timeToEmptyMin", &KartBatteryController::timeToEmptyMin);
    d.Field("timeToEmptyTimeTrial", &KartBatteryController::timeToEmptyTimeTrial);
    d.Field("maxDistanceToFirst", &KartBatteryController::maxDistanceToFirst);
    d.Field("maxCharge", &KartBatteryController::maxCharge);
}

void KartBatteryController::OnCreate() {
    physicsSettings = Get<KartPhysicsSettings>();
    lapCheck = Get<LapCheck>();
    collectableTag = Tag::Named("collectable");
}

void KartBatteryController::OnStart() {
    DamageController::OnTakeDamage.Add(this, &KartBatteryController::OnTakeDamage);
}

void KartBatteryController::OnDestroy() {
    // The event is static and outlives the kart, so the handler has to come off here.
    DamageController::OnTakeDamage.Remove(this, &KartBatteryController::OnTakeDamage);
}

bool KartBatteryController::IsPlayer() const {
    return physicsSettings->IsOwnKart();
}

Ref<UIController> KartBatteryController::Display() const {
    return IsPlayer() ? UIController::Instance() : Ref<UIController>{};
}

float KartBatteryController::GetChargeSpeedMultiplier() const {
    // Half a battery with speedIncreaseMultiplier 1.1 and BatterySpeed 1 gives 0.5 * 0.1, a
    // multiplier of 1.05.
    const float bonus = GetChargePercent() * (speedIncreaseMultiplier - 1);
    return 1 + bonus * physicsSettings->Parts().BatterySpeed;
}

void KartBatteryController::ManualUpdate() {
    const float frameTime = Time::Delta();
    DecreaseBattery(frameTime);
    sameCoinTimer -= frameTime;
    OnChargePercentChanged.Raise(GetChargePercent());
}

void KartBatteryController::DecreaseBattery(float frameTime) {
    if (!lapCheck) {
        Log::Error("lapCheck is null (KartBatteryController.DecreaseBattery()), " + RaceController::Whereabouts());
        return;
    }
    // 0 for the leader, 1 at maxDistanceToFirst. The rates are blended, not the durations: with
    // the defaults the drain falls from 0.5 to about 0.17 per second, and halfway a full battery
    // lasts 30 seconds, not 40.
    const float behind = lapCheck->GetDistanceToFirst() / maxDistanceToFirst;
    const float rate = GameManager::gameType == GameType::TIME_TRIAL
                           ? maxCharge / timeToEmptyTimeTrial
                           : Lerp(maxCharge / timeToEmptyMax, maxCharge / timeToEmptyMin, behind);
    RemoveCharge(rate * frameTime);
}

void KartBatteryController::ReceiveCharge(float amount, bool playSound, bool fromPickup, bool fromDriftPart) {
    // An amount of 0 ends here, so a hit without an EnergyOnEnemyHit bonus makes no sound and
    // shows nothing.
    if (amount == 0)
        return;
    if (playSound && IsPlayer())
        SoundManager::PlaySound2D("COIN_COLLECT");
    // Coins and the drift part have animations of their own.
    if (!fromPickup && !fromDriftPart && Display())
        Display()->OnChargeReceived();
    ChangeCharge(amount);
}

void KartBatteryController::RemoveCharge(float amount) {
    ChangeCharge(-amount);
}

void KartBatteryController::ChangeCharge(float amount) {
    currentCharge = Clamp(currentCharge + amount, 0.0f, maxCharge);
    // Raised even when the clamp leaves the charge as it was, as when an empty battery drains
    // further.
    OnChargeChanged.Raise(GetChargeSpeedMultiplier());
}

void KartBatteryController::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase != Phase::Enter || other->object->tag != collectableTag)
        return;
    const Ref<CoinController> coin = other->Get<CoinController>();
    // Another coin counts at once; the same one only after sameCoinTimer has run below 0, a second
    // after it was last taken.
    if (coin && (coin != sameCoinCheck || sameCoinTimer < 0))
        CollectCoin(coin);
    else if (const Ref<ClockItemController> clock = other->Get<ClockItemController>())
        clock->Collect(object);
}

void KartBatteryController::CollectCoin(const Ref<CoinController>& coin) {
    sameCoinCheck = coin;
    sameCoinTimer = 1;
    ++collectedCoinAmount;
    coin->Collect(object);

    // A rubberband multiplier of 0 makes the coin worth 1, a multiplier of 1 makes it worth 3.
    float amount = 2 * lapCheck->GetRubberbandMultiplier(catchUpRange) + 1;
    // A factor of 0 or less leaves the amount unscaled instead of wiping it out.
    if (const float factor = physicsSettings->Parts().BatteryAmount; factor > 0)
        amount *= factor;
    if (Display())
        Display()->PlayLightningPickupAnimation();
    ReceiveCharge(amount, true, true);
    OnCoinCollected.Raise(physicsSettings->multiplayerCar());
}

void KartBatteryController::OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, std::string) {
    // The event reports hits on other karts too, so both IDs are compared with the own player. A
    // hit on oneself passes both tests: the bonus comes first, then the loss.
    if (!IsPlayer())
        return;
    const std::uint32_t ownID = physicsSettings->GetPlayer()->ID;
    if (shooterID == ownID)
        ReceiveCharge(physicsSettings->Parts().EnergyOnEnemyHit * maxCharge);
    if (targetID == ownID) {
        if (Display())
            Display()->OnChargeLost();
        RemoveCharge(shareLostByHit * maxCharge);
    }
}
