#pragma once

#include "core/SingletonBehaviour.h"
#include "core/widgets/LerpValueHelper.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class KartPhysicsController;
class MultiplayerCar;
class PartDef;
struct BackendPart;

/// What the parts on the player's own kart do in a race. The values given here are those of a kart without parts.
struct PartEffects {
    /// The factor on top speed that trailing and clean driving have earned.
    float SpeedBonusFactor() const;
    bool operator==(const PartEffects&) const = default;

    static const PartEffects none;

    float BatterySpeed = 1;
    float BatteryAmount = 1;
    float CoinCollectRange = 1;
    float PurpleBoostWindow = 1;
    float PurpleBoostLength = 1;
    /// The drift amount that the first boost stage needs.
    std::optional<float> BlueBoostGeneration;
    float StartBoostLength = 1;
    /// Metres before the finish at which a boost is given.
    std::optional<float> HomeStretchBoost;
    float HomeStretchBoostLength = 0;
    /// Speed bonus for each place behind the leader.
    std::optional<float> LoserSpeedBoost;
    std::optional<LerpValueHelper> CurrentLoserSpeedBoost;
    std::optional<LerpValueHelper> CurrentCleanDrivingBonus;
    float CleanDrivingBonusPerSecond = 0.005f;
    float BombRadius = 1;
    float NitroWeaponLength = 1;
    std::optional<float> LoseEnergyInsteadOfStun;
    float EnergyOnEnemyHit = 0;
    float BoostOnEnemyHit = 0;
    std::optional<float> StunSetSpeedOnHit;
    float StunLength = 0.8f;
    float StunRecoverySpeed = 0.85f;
    std::optional<float> DriftIncreasesBatteryPerSecond;
    /// Factors on top speed, acceleration, steering and nitro strength: while no weapon is held, and now.
    std::optional<std::array<float, 4>> NoItemBenefitValues;
    std::array<float, 4> CurrentNoItemBenefit{1, 1, 1, 1};
    /// Length, speed factor, acceleration factor.
    std::optional<std::array<float, 3>> CoinCollectBoostValues;
    std::optional<std::array<float, 3>> SlipStreamBoostValues;
    float SlipStreamBoostTriggerTime = 0.99f;
    /// Speed factor, acceleration factor.
    std::optional<std::array<float, 3>> AirBoostValues;
    float AirGravityMultiplier = 1;
    float DriftBoostScalar = 1;
};

/// Knows all part definitions, holds the effects of the player's parts for the race, and runs those that depend on
/// how the race goes.
class PartHelper : public SingletonBehaviour<PartHelper>, public PartEffects {
public:
    /// The effects in force; those of no parts where there is no PartHelper.
    static const PartEffects& Effects();

    void OnFixedStep() override;
    void OnDestroy() override;

    const std::vector<Ref<PartDef>>& PartDefinitions();
    Ref<PartDef> GetPart(std::string_view name);
    /// Metres that the player has left to drive.
    float PlayerSplineUnitsLeft() const;

    void Reset();
    /// The keyword in the part's id says what it does; a part without one only changes stats.
    void ActivatePart(const BackendPart& part);

protected:
    void OnAwake() override;

private:
    void CheckHomeStretch(SceneObject& kart);
    void ChargeWhileDrifting(SceneObject& kart, float dt);
    void UpdateCleanDriving(SceneObject& kart, float dt);
    void UpdateLoserBoost(SceneObject& kart, float dt);
    void UpdateNoItemBenefit(SceneObject& kart);
    void LoseCleanDrivingBonus();

    void OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, std::string weaponID);
    void OnWallCollision(Ref<KartPhysicsController> kart, const Contact& contact);
    void OnCoinCollected(Ref<MultiplayerCar> car);
    void OnSlipStream(float time, Ref<MultiplayerCar> car);
    void OnGroundStateChanged(bool grounded, Ref<MultiplayerCar> car);

    std::optional<std::vector<Ref<PartDef>>> partDefs;
    bool homeStretchBoostGiven = false;
    float lastSlipStreamTime = 0;
    double driftBatteryAnimationEnd = 0;
};
