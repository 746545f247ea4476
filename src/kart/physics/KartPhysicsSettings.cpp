/*
 * Holds a kart's base stats and the factors laid over them, and multiplies the two together
 * whenever a getter is asked, so a changed input or boost counts from the next call on. Base stats
 * come from one of three sources: SetStats for a person, SetAIStats and SetAIRubberband for a
 * computer driver, or a copy from another kart in OverrideExtrapolationStats. Boosts and drift
 * write only their own factors and leave the base stats alone, so ending them needs no
 * recalculation.
 */
#include "kart/physics/KartPhysicsSettings.h"

#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "kart/data/KartStatsDef.h"
#include "kart/data/KartUpgradeDef.h"
#include "kart/physics/PartHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "race/ai/AIDef.h"

#include <cmath>

namespace {

constexpr float defaultAirSteerMultiplier = 0.75f;
/// Metres from its place at which a computer driver catches up or waits with all it may.
constexpr float rubberbandRange = 100;

} // namespace

void KartPhysicsSettings::Describe(Description<KartPhysicsSettings>& d) {
    d.Field("hitCollider", &KartPhysicsSettings::hitCollider);
    d.Field("KartStatsDef", &KartPhysicsSettings::KartStatsDef);
    d.Field("KartUpgradeDef", &KartPhysicsSettings::KartUpgradeDef);
}

void KartPhysicsSettings::OnStart() {
    const Player* player = GetPlayer();
    // Must be known before SetStats, because Parts() picks the effects by it.
    isOwnKart = player && player->IsMe;
    SetStats();
}

// Looked up on first use and then kept; while nothing is found, each call searches the children
// again.
Ref<MultiplayerCar> KartPhysicsSettings::multiplayerCar() const {
    if (!car)
        car = InChildren<MultiplayerCar>();
    return car;
}

const Player* KartPhysicsSettings::GetPlayer() const {
    // The call to multiplayerCar() fills `car`, which is why `car` can be used directly after it.
    return multiplayerCar() ? car->GetPlayer().get() : nullptr;
}

const PartEffects& KartPhysicsSettings::Parts() const {
    return isOwnKart ? PartHelper::Effects() : PartEffects::none;
}

// Without upgrades the stat is read at level 0 and no part modifier applies; otherwise the level's
// value is scaled, so a stat of 40 with a modifier of 1.1 gives 44.
float KartPhysicsSettings::UpgradedStat(KartUpgradeType stat) const {
    if (!KartUpgradeDef)
        return KartStatsDef->GetStat(stat, 0);
    const auto& upgrade = KartUpgradeDef->GetUpgrade(stat);
    return KartStatsDef->GetStat(stat, upgrade.t) * upgrade.partModifier;
}

void KartPhysicsSettings::SetStats() {
    const Player* player = GetPlayer();
    // Bots and karts without a player keep the values they have, so this cannot overwrite what
    // SetAIStats wrote.
    if (!player || player->IsBot)
        return;
    // Set ahead of the check for KartStatsDef, since it depends on parts alone.
    airGravityMultiplier = Parts().AirGravityMultiplier;
    if (!KartStatsDef)
        return;
    maxSpeed = UpgradedStat(KartUpgradeType::SPEED) * botSpeedMultiplier;
    nitroStrength = UpgradedStat(KartUpgradeType::NITRO);
    acceleration = UpgradedStat(KartUpgradeType::ACCELERATION) * botSpeedMultiplier;
    turnSpeed = UpgradedStat(KartUpgradeType::HANDLING);
    gravityMultiplier = UpgradedStat(KartUpgradeType::GRAVITY);
    normalFriction = KartStatsDef->NormalFriction;
    driftFriction = KartStatsDef->DriftFriction;
}

void KartPhysicsSettings::SetAIStats(float upgradeValue) {
    maxSpeed = KartStatsDef->GetStat(KartUpgradeType::SPEED, upgradeValue) * botSpeedMultiplier;
    acceleration = KartStatsDef->GetStat(KartUpgradeType::ACCELERATION, upgradeValue) * botSpeedMultiplier;
    turnSpeed = KartStatsDef->GetStat(KartUpgradeType::HANDLING, upgradeValue);
    normalFriction = KartStatsDef->NormalFriction;
    driftFriction = KartStatsDef->DriftFriction;
}

// With a target of 20 and a distance of 70, lead is -0.5, so the factor lies halfway between 1 and
// maxSpeedUpMultiplier: 1.1 if that is 1.2. A positive lead works the same way towards
// maxSlowDownMultiplier. The result is built from the stat afresh, not from the current maxSpeed,
// so repeated calls do not add up.
void KartPhysicsSettings::SetAIRubberband(const AIDef& aiDef, float raceProgress, float distanceToPlayer) {
    const float target = Lerp(aiDef.targetDistanceA, aiDef.targetDistanceB, raceProgress);
    const float lead = Clamp((target - distanceToPlayer) / rubberbandRange, -1.0f, 1.0f);
    const float fullFactor = lead < 0 ? aiDef.maxSpeedUpMultiplier : aiDef.maxSlowDownMultiplier;
    const float factor = Lerp(1.0f, fullFactor, std::abs(lead));
    maxSpeed = factor * KartStatsDef->GetStat(KartUpgradeType::SPEED, aiDef.kartUpgrades) * botSpeedMultiplier;
}

void KartPhysicsSettings::OverrideExtrapolationStats(const KartPhysicsSettings& reference, float grip) {
    friction = grip;
    frictionMultiplier = 1;
    // Makes GetSteering return 0 whatever SteerInput and the copied SteerOffset hold.
    overrideSteering = true;
    AccelerationInput = 1;
    SidestepInput = reference.SidestepInput;
    SteerOffset = reference.SteerOffset;
    normalFriction = reference.normalFriction;
    driftFriction = reference.driftFriction;
    maxSpeed = reference.maxSpeed;
    acceleration = reference.acceleration;
    turnSpeed = reference.turnSpeed;
    KartStatsDef = reference.KartStatsDef;
    KartUpgradeDef = reference.KartUpgradeDef;
}

// Replaces the earlier factors, so MultiplyAccelerationBoost has to come after this call to have
// an effect. Only the offroad factor is held to the range 0 to 1.
void KartPhysicsSettings::SetBoostValues(float accelerationFactor, float maxSpeedFactor, float offroadFactor) {
    accelerationBoostMultiplier = accelerationFactor;
    maxSpeedBoostMultiplier = maxSpeedFactor;
    offroadBoostMultiplier = Clamp01(offroadFactor);
}

// Friction is 0 until this or OverrideExtrapolationStats has run. Drifting at a sidewaysSpeed of
// 0.5 gives a friction factor of 1.2 and an acceleration factor of 1.105; with the default
// driftFriction the product is 0.0276, still well below the normal 0.08.
void KartPhysicsSettings::ToggleDriftingValues(bool drifting, float sidewaysSpeed) {
    friction = drifting ? driftFriction : normalFriction;
    frictionMultiplier = drifting ? 1 + 0.4f * sidewaysSpeed : 1;
    accelerationDriftMultiplier = drifting ? 1.03f + 0.15f * sidewaysSpeed : 1;
}

float KartPhysicsSettings::NoItemBenefit(KartUpgradeType stat) const {
    return Parts().CurrentNoItemBenefit[static_cast<std::size_t>(stat)];
}

float KartPhysicsSettings::GetFriction(bool grounded) const {
    return (grounded ? 1 : AirFrictionMultiplier) * friction * frictionMultiplier;
}

float KartPhysicsSettings::GetAcceleration(bool grounded) const {
    return (grounded ? 1 : AirAccelerationMultiplier) * acceleration * AccelerationInput * accelerationDriftMultiplier *
           accelerationBoostMultiplier * NoItemBenefit(KartUpgradeType::ACCELERATION);
}

float KartPhysicsSettings::GetMaxSpeed() const {
    return maxSpeed * maxSpeedBoostMultiplier * NoItemBenefit(KartUpgradeType::SPEED);
}

float KartPhysicsSettings::GetSideStep(bool grounded) const {
    return (grounded ? 1 : AirAccelerationMultiplier) * SidestepInput * SideStepAcceleration;
}

// The input is stretched by 1.2, so full lock is reached at a SteerInput of about 0.83. The offset
// is added before the clamp and thus cannot push the kart past its full rate. With input 0.5,
// offset 0.1, a turnSpeed of 100 and the other factors at 1, this gives 70 degrees a second on the
// ground and 52.5 in the air at the default air factor.
float KartPhysicsSettings::GetSteering(bool grounded) const {
    if (overrideSteering)
        return 0;
    const float airSteering = KartStatsDef ? KartStatsDef->AirSteerMultiplier : defaultAirSteerMultiplier;
    const float fullRate = turnSpeed * NoItemBenefit(KartUpgradeType::HANDLING);
    const float input = Clamp(1.2f * SteerInput + SteerOffset, -1.0f, 1.0f);
    return SteeringMultiplier * (grounded ? 1 : airSteering) * fullRate * input;
}

float KartPhysicsSettings::GetNitroStrength() const {
    return nitroStrength * NoItemBenefit(KartUpgradeType::NITRO);
}
