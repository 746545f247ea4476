#pragma once

#include "engine/scene/SceneObject.h"
#include "kart/data/KartUpgradeType.h"

class AIDef;
class KartStatsDef;
class KartUpgradeDef;
class MultiplayerCar;
class Player;
struct PartEffects;

/// A kart's driving blackboard: its stats, the inputs of whoever drives it, and the multipliers of boosts, drift and
/// zones. The motion model asks the getters, which combine them.
class KartPhysicsSettings : public Component {
public:
    static constexpr float Gravity = -55;
    /// Walls slow a kart only above this share of its top speed.
    static constexpr float CollisionPenaltyThreshold = 0.3f;
    static constexpr float SideStepAcceleration = 15;
    static constexpr float AirAccelerationMultiplier = 0.3f;
    /// Closer to the ground than this, the kart is lifted out.
    static constexpr float HardHitDistance = 0.02f;
    /// Closer to the ground than this, the kart rides on a cushion.
    static constexpr float SmoothHitDistance = 0.45f;
    /// Sideways motion below this share of top speed is removed outright.
    static constexpr float FrictionLimit = 0.015f;
    static constexpr float AirFrictionMultiplier = 0.02f;

    static void Describe(Description<KartPhysicsSettings>& d);

    void OnStart() override;

    /// Derives a person's stats from the kart, its upgrades and its parts. Computer drivers use SetAIStats.
    void SetStats();
    void SetAIStats(float upgradeValue);
    /// Raises or lowers a computer driver's top speed to hold the distance to the player that it is meant to have.
    void SetAIRubberband(const AIDef& aiDef, float raceProgress, float distanceToPlayer);
    /// Takes effect when the stats are next derived.
    void SetBotSpeedMultiplier(float multiplier) { botSpeedMultiplier = multiplier; }
    /// Makes this the twin that predicts where the remote kart of `reference` goes; it never steers.
    void OverrideExtrapolationStats(const KartPhysicsSettings& reference, float grip);

    void SetBoostValues(float accelerationFactor, float maxSpeedFactor, float offroadFactor);
    void MultiplyAccelerationBoost(float factor) { accelerationBoostMultiplier *= factor; }
    void ToggleDriftingValues(bool drifting, float sidewaysSpeed);

    float GetGravityMultiplier() const { return gravityMultiplier * EnvironmentGravityMultiplier; }
    float AirGravityMultiplier() const { return airGravityMultiplier; }
    float GetFriction(bool grounded) const;
    float GetRawFriction() const { return friction; }
    float GetFrictionMultiplier() const { return frictionMultiplier; }
    float GetRawAcceleration() const { return acceleration; }
    float GetAcceleration(bool grounded) const;
    float GetMaxSpeed() const;
    float GetTurnSpeed() const { return turnSpeed; }
    float GetOffroadBoostMultiplier() const { return offroadBoostMultiplier; }
    float GetSideStep(bool grounded) const;
    /// Degrees a second.
    float GetSteering(bool grounded) const;
    float GetNitroStrength() const;

    Ref<MultiplayerCar> multiplayerCar() const;
    /// The room member whose kart this is; null for a kart outside a race.
    const Player* GetPlayer() const;
    /// The kart of the person at this device; only it feels the effects of parts. Known from the kart's start on.
    bool IsOwnKart() const { return isOwnKart; }
    /// The effects of parts that this kart feels.
    const PartEffects& Parts() const;

    Ref<Collider> hitCollider;
    Ref<::KartStatsDef> KartStatsDef;
    Ref<::KartUpgradeDef> KartUpgradeDef;

    /// -1 (left) to 1 (right).
    float SteerInput = 0;
    float SteerOffset = 0;
    float SteeringMultiplier = 1;
    float SidestepInput = 0;
    float AccelerationInput = 0;
    float EnvironmentGravityMultiplier = 1;

    float maxSpeed = 37;
    float acceleration = 25;
    float turnSpeed = 100;
    float normalFriction = 0.08f;
    float driftFriction = 0.023f;
    float nitroStrength = 1;
    float gravityMultiplier = 1;

private:
    float NoItemBenefit(KartUpgradeType stat) const;
    float UpgradedStat(KartUpgradeType stat) const;

    float airGravityMultiplier = 1;
    float maxSpeedBoostMultiplier = 1;
    float accelerationDriftMultiplier = 1;
    float accelerationBoostMultiplier = 1;
    float offroadBoostMultiplier = 1;
    float friction = 0;
    float frictionMultiplier = 1;
    bool overrideSteering = false;
    float botSpeedMultiplier = 1;
    bool isOwnKart = false;
    mutable Ref<MultiplayerCar> car;
};
