#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

#include <cstdint>
#include <string>

class CoinController;
class KartPhysicsSettings;
class LapCheck;
class MultiplayerCar;
class UIController;

/// A kart's battery: coins charge it, time and hits drain it, and the charge raises the top speed. Karts far behind
/// the leader get more from a coin and keep it longer.
class KartBatteryController : public Component {
public:
    static void Describe(Description<KartBatteryController>& d);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void OnTrigger(Phase phase, Ref<Collider> other) override;

    void ManualUpdate();

    void ReceiveCharge(float amount, bool playSound = true, bool fromPickup = false, bool fromDriftPart = false);
    void RemoveCharge(float amount);

    float GetChargePercent() const { return currentCharge / maxCharge; }
    float GetChargeSpeedMultiplier() const;
    int GetCollectedCoinAmount() const { return collectedCoinAmount; }

    static Event<Ref<MultiplayerCar>> OnCoinCollected;
    /// With the speed multiplier.
    Event<float> OnChargeChanged;
    /// Every frame, with the charge from 0 to 1.
    Event<float> OnChargePercentChanged;

    /// At full charge.
    float speedIncreaseMultiplier = 1.1f;
    /// Seconds that a full battery lasts: for the leader, at maxDistanceToFirst behind it, and in a time trial.
    float timeToEmptyMax = 20;
    float timeToEmptyMin = 60;
    float timeToEmptyTimeTrial = 60;
    float maxDistanceToFirst = 1000;
    float maxCharge = 10;

private:
    void DecreaseBattery(float frameTime);
    void ChangeCharge(float amount);
    void CollectCoin(const Ref<CoinController>& coin);
    void OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, std::string weaponID);
    bool IsPlayer() const;
    /// The race display, if it shows this kart.
    Ref<UIController> Display() const;

    Ref<KartPhysicsSettings> physicsSettings;
    Ref<LapCheck> lapCheck;
    Tag collectableTag{};
    float currentCharge = 0;
    Ref<CoinController> sameCoinCheck;
    float sameCoinTimer = 0;
    int collectedCoinAmount = 0;
};
