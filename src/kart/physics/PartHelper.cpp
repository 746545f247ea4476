/*
 * Translates the parts on the player's kart into the values of PartEffects and runs the effects
 * that change during a race. ActivatePart looks up a part's id in a table and fills the matching
 * fields; an optional field left empty means that no such part is fitted, and the code for that
 * effect returns early. From then on OnFixedStep updates the effects that depend on time or
 * position, and the event handlers start boosts or take the clean-driving bonus away. Other code
 * reads the outcome through Effects, and Reset puts everything back to the state without parts.
 */
#include "kart/physics/PartHelper.h"

#include "backend/player/BackendPart.h"
#include "engine/assets/Assets.h"
#include "engine/time/Time.h"
#include "kart/data/PartBalanceHelper.h"
#include "kart/data/PartDef.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/KartSlipstreamController.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/physics/WheelController.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/ui/UIController.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"

#include <algorithm>
#include <cmath>

namespace {

// Names the boost given in the air, so that the landing can end this very one.
constexpr std::string_view airBoostID = "airboost";
/// The trailing bonus stops growing this many places behind the leader.
constexpr int lastRewardedPlace = 5;

template<std::size_t count>
std::array<float, count> ValuesOf(const BackendPart& part) {
    std::array<float, count> values{};
    for (std::size_t index = 0; index < count; ++index)
        values[index] = part.GetValue(static_cast<int>(index));
    return values;
}

// The part scales the default speeds of LerpValueHelper and does not replace them, so a multiplier
// of 1 keeps the usual pace.
LerpValueHelper SmoothedBonus(const BackendPart& part) {
    LerpValueHelper bonus;
    bonus.minValue = 0;
    bonus.lerpDecreaseSpeed *= part.partDef()->LerpDecreaseSpeedMult;
    bonus.lerpIncreaseSpeed *= part.partDef()->LerpIncreaseSpeedMult;
    return bonus;
}

/// The part's values go to these slots, in order.
template<auto... slots>
void Fill(PartEffects& effects, const BackendPart& part) {
    // A fold over the comma operator runs from left to right, so the order of the slots is the
    // order of the part's values: HOME_STRETCH puts value 0 into HomeStretchBoost and value 1 into
    // HomeStretchBoostLength.
    int index = 0;
    ((effects.*slots = part.GetValue(index++)), ...);
}

/// The part's values go to one slot that holds several.
template<auto slot, std::size_t count>
void FillList(PartEffects& effects, const BackendPart& part) {
    effects.*slot = ValuesOf<count>(part);
}

// Both fields must be set together: UpdateLoserBoost tests only LoserSpeedBoost and then uses
// CurrentLoserSpeedBoost without a check.
void ActivateLoserBoost(PartEffects& effects, const BackendPart& part) {
    effects.LoserSpeedBoost = part.GetValue(0) * PartBalanceHelper::LoserSpeedBoostCountMultiplier();
    effects.CurrentLoserSpeedBoost = SmoothedBonus(part);
}

// Value 0 is the upper limit of the bonus, value 1 its growth per second.
void ActivateCleanDriving(PartEffects& effects, const BackendPart& part) {
    effects.CurrentCleanDrivingBonus = SmoothedBonus(part);
    effects.CurrentCleanDrivingBonus->maxValue = part.GetValue(0);
    effects.CleanDrivingBonusPerSecond = part.GetValue(1);
}

// The first three values describe the boost itself, the fourth how long to stay in a slipstream
// for each one.
void ActivateSlipstream(PartEffects& effects, const BackendPart& part) {
    effects.SlipStreamBoostValues = ValuesOf<3>(part);
    effects.SlipStreamBoostTriggerTime = part.GetValue(3);
}

// Ending rejects an id that goes on after the keyword; Anywhere accepts text on both sides of it.
enum class Match { Ending, Anywhere };

struct Activation {
    Match match;
    std::string_view keyword;
    void (*activate)(PartEffects&, const BackendPart&);
};

using P = PartEffects;

/// The first row that matches a part's id applies.
constexpr Activation activations[] = {
    {Match::Ending, "BATTERY_SPEED", Fill<&P::BatterySpeed>},
    {Match::Anywhere, "BATTERY_AMOUNT", Fill<&P::BatteryAmount>},
    {Match::Ending, "COIN_COLLECT_RANGE", Fill<&P::CoinCollectRange>},
    {Match::Anywhere, "PURPLE_BOOST_WINDOW", Fill<&P::PurpleBoostWindow>},
    {Match::Ending, "PURPLE_BOOST_LENGTH", Fill<&P::PurpleBoostLength>},
    {Match::Ending, "BLUE_BOOST_GENERATION_NEW", Fill<&P::BlueBoostGeneration>},
    {Match::Ending, "BLUE_BOOST_GENERATION", Fill<&P::BlueBoostGeneration>},
    {Match::Anywhere, "START_BOOST_LENGTH", Fill<&P::StartBoostLength>},
    {Match::Ending, "HOME_STRETCH", Fill<&P::HomeStretchBoost, &P::HomeStretchBoostLength>},
    {Match::Ending, "LOSER_SPEED_BOOST", ActivateLoserBoost},
    {Match::Ending, "BOMB_RADIUS", Fill<&P::BombRadius>},
    {Match::Anywhere, "LONGER_NITRO", Fill<&P::NitroWeaponLength>},
    {Match::Ending, "LOSE_ENERGY_NO_STUN", Fill<&P::LoseEnergyInsteadOfStun>},
    {Match::Ending, "CLEAN_DRIVING_BONUS", ActivateCleanDriving},
    {Match::Ending, "ENERGY_ON_HIT_ENEMY", Fill<&P::EnergyOnEnemyHit>},
    {Match::Ending, "QUICKER_HIT_RECOVERY", Fill<&P::StunSetSpeedOnHit, &P::StunLength, &P::StunRecoverySpeed>},
    {Match::Ending, "DRIFT_CHARGES_BATTERY", Fill<&P::DriftIncreasesBatteryPerSecond>},
    {Match::Ending, "BOOST_WHEN_NO_WEAPON", FillList<&P::NoItemBenefitValues, 4>},
    {Match::Ending, "COIN_COLLECT_BOOST", FillList<&P::CoinCollectBoostValues, 3>},
    {Match::Ending, "SLIPSTREAM_BOOST", ActivateSlipstream},
    {Match::Ending, "HACKING_LEGENDARY", Fill<&P::EnergyOnEnemyHit, &P::BoostOnEnemyHit>},
    {Match::Ending, "AIR_BOOST", FillList<&P::AirBoostValues, 3>},
    {Match::Ending, "INCREASED_AIR_TIME", Fill<&P::AirGravityMultiplier>},
};

/// `values`: length, speed factor, acceleration factor.
void StartPartBoost(MultiplayerCar& car, const std::array<float, 3>& values, std::string_view id = {}) {
    car.Get<KartBoostController>()->StartBoost({.boostType = BoostType::LAND,
                                                .id = std::string(id),
                                                .boostTime = values[0],
                                                .speedFactor = values[1],
                                                .accelerationFactor = values[2],
                                                .offroadFactor = 1});
}

// A wheel in the air, or on ground without a surface, does not count as off-road.
bool IsOnOffroadSurface(const Ref<WheelController>& wheel) {
    const Ref<SurfaceDef>& surface = wheel->wheelData.GetSurfaceDef();
    return wheel->IsGrounded() && surface && surface->isOffroad;
}

} // namespace

// Holds the default member values. Changing a default in the struct therefore also changes what
// Reset restores and what Effects returns without a helper.
const PartEffects PartEffects::none;

// The bonuses are added, not multiplied: 0.03 for trailing and 0.05 for clean driving give 1.08. A
// missing bonus counts as 0.
float PartEffects::SpeedBonusFactor() const {
    const float trailing = CurrentLoserSpeedBoost ? CurrentLoserSpeedBoost->currentValue : 0;
    const float clean = CurrentCleanDrivingBonus ? CurrentCleanDrivingBonus->currentValue : 0;
    return 1 + trailing + clean;
}

const PartEffects& PartHelper::Effects() {
    const PartHelper* helper = Instance().Get();
    return helper ? *helper : none;
}

void PartHelper::OnAwake() {
    // The events outlive this object, so each handler added here needs its matching Remove in
    // OnDestroy; otherwise an event would go on calling a destroyed helper.
    DamageController::OnTakeDamage.Add(this, &PartHelper::OnTakeDamage);
    KartPhysicsController::OnWallCollision.Add(this, &PartHelper::OnWallCollision);
    KartPhysicsController::OnLocalGroundStateChanged.Add(this, &PartHelper::OnGroundStateChanged);
    KartBatteryController::OnCoinCollected.Add(this, &PartHelper::OnCoinCollected);
    KartSlipstreamController::OnPlayerSlipStream.Add(this, &PartHelper::OnSlipStream);
}

void PartHelper::OnDestroy() {
    DamageController::OnTakeDamage.Remove(this, &PartHelper::OnTakeDamage);
    KartPhysicsController::OnWallCollision.Remove(this, &PartHelper::OnWallCollision);
    KartPhysicsController::OnLocalGroundStateChanged.Remove(this, &PartHelper::OnGroundStateChanged);
    KartBatteryController::OnCoinCollected.Remove(this, &PartHelper::OnCoinCollected);
    KartSlipstreamController::OnPlayerSlipStream.Remove(this, &PartHelper::OnSlipStream);
}

const std::vector<Ref<PartDef>>& PartHelper::PartDefinitions() {
    // Loads on first use. The optional tells "not loaded yet" from "loaded, but nothing found", so
    // an empty result is not loaded again.
    if (!partDefs)
        partDefs = Assets::LoadAll<PartDef>("Parts");
    return *partDefs;
}

// Takes the first definition with exactly this name, and gives an empty Ref if there is none.
Ref<PartDef> PartHelper::GetPart(std::string_view name) {
    for (const Ref<PartDef>& part : PartDefinitions())
        if (part->Name() == name)
            return part;
    return {};
}

void PartHelper::Reset() {
    // Assigns only the PartEffects half of this object. State that PartHelper itself adds needs
    // its own line here, while the loaded definitions are meant to stay.
    static_cast<PartEffects&>(*this) = none;
    homeStretchBoostGiven = false;
    lastSlipStreamTime = 0;
}

// An id that matches no row changes nothing. Activation assigns and does not add up, so when two
// parts fill the same field, as ENERGY_ON_HIT_ENEMY and HACKING_LEGENDARY do with
// EnergyOnEnemyHit, the later one wins.
void PartHelper::ActivatePart(const BackendPart& part) {
    const std::string_view id = part.Name;
    for (const auto& [match, keyword, activate] : activations)
        if (match == Match::Ending ? id.ends_with(keyword) : id.contains(keyword))
            return activate(*this, part);
}

// Effects that depend on how the race goes

void PartHelper::OnFixedStep() {
    const Ref<RaceController> race = RaceController::Instance();
    // Outside the RACE state nothing grows, charges or fades here; the values stay as they were.
    if (!race || race->raceState != RaceState::RACE)
        return;
    const Ref<SceneObject> kart = GameHelper::Instance()->GetPlayer()->Kart();
    if (!kart)
        return;
    const float dt = Time::FixedStep();
    CheckHomeStretch(*kart);
    ChargeWhileDrifting(*kart, dt);
    UpdateCleanDriving(*kart, dt);
    UpdateLoserBoost(*kart, dt);
    UpdateNoItemBenefit(*kart);
}

float PartHelper::PlayerSplineUnitsLeft() const {
    return GameHelper::Instance()->GetPlayer()->Kart()->Get<LapCheck>()->GetMissingProgressInSplineLength();
}

void PartHelper::CheckHomeStretch(SceneObject& kart) {
    // The flag limits this to one boost until the next Reset. The distance comes last so that it
    // is worked out only for a kart that has the part and has not had its boost. With a value of
    // 100, the first step with 100 or less to go triggers it.
    if (!HomeStretchBoost || homeStretchBoostGiven || PlayerSplineUnitsLeft() > *HomeStretchBoost)
        return;
    homeStretchBoostGiven = true;
    kart.Get<KartBoostController>()->StartItemBoost(BoostType::ITEM, HomeStretchBoostLength);
}

void PartHelper::ChargeWhileDrifting(SceneObject& kart, float dt) {
    if (!DriftIncreasesBatteryPerSecond || !kart.Get<DriftController>()->IsDrifting())
        return;
    kart.Get<KartBatteryController>()->ReceiveCharge(dt * *DriftIncreasesBatteryPerSecond, false, false, true);
    // The charge arrives in every step, but the display is told at most once in 0.4 seconds, so
    // that its animation is not restarted all the time.
    if (UIController::Instance() && Time::Now() >= driftBatteryAnimationEnd) {
        driftBatteryAnimationEnd = Time::Now() + 0.4;
        UIController::Instance()->OnDriftPartChargeReceived();
    }
}

void PartHelper::UpdateCleanDriving(SceneObject& kart, float dt) {
    if (!CurrentCleanDrivingBonus)
        return;
    // While a boost runs, off-road ground is forgiven. Otherwise a single wheel on it is enough to
    // spoil the step, whereas a kart in mid-air stays clean.
    const bool isClean = kart.Get<KartBoostController>()->IsBoosting() ||
                         std::ranges::none_of(kart.Get<KartPhysicsController>()->wheels, IsOnOffroadSurface);
    // With a bonus of 0.03, a rate of 0.005 and a step of 0.02, the next target is 0.0301.
    // Off-road the target is 0 and goes through Update as well, unlike a hit or a wall, which sets
    // the value directly.
    const float grown = CurrentCleanDrivingBonus->currentValue + dt * CleanDrivingBonusPerSecond;
    CurrentCleanDrivingBonus->Update(dt, isClean ? grown : 0);
}

void PartHelper::UpdateLoserBoost(SceneObject& kart, float dt) {
    if (!LoserSpeedBoost)
        return;
    // The position serves as the number of places behind the leader, so the leader gets 0. At 7 it
    // is cut to 5, and a LoserSpeedBoost of 0.01 then gives a target of 0.05.
    const int placesBehind = std::clamp(kart.Get<LapCheck>()->GetCurrentPosition(), 0, lastRewardedPlace);
    CurrentLoserSpeedBoost->Update(dt, *LoserSpeedBoost * static_cast<float>(placesBehind));
}

void PartHelper::UpdateNoItemBenefit(SceneObject& kart) {
    // Decided anew in each step, so picking up a weapon brings the neutral factors back and using
    // it up restores the part's own.
    if (NoItemBenefitValues)
        CurrentNoItemBenefit =
            kart.Get<WeaponController>()->HasWeapon() ? none.CurrentNoItemBenefit : *NoItemBenefitValues;
}

// Effects that answer events

void PartHelper::LoseCleanDrivingBonus() {
    if (CurrentCleanDrivingBonus)
        CurrentCleanDrivingBonus->SetValue(0);
}

void PartHelper::OnTakeDamage(std::uint32_t, std::uint32_t targetID, std::string) {
    // The event reports hits on anybody; only those on the local player matter here.
    if (targetID == GameHelper::Instance()->GetPlayer()->ID)
        LoseCleanDrivingBonus();
}

void PartHelper::OnWallCollision(Ref<KartPhysicsController> kart, const Contact&) {
    if (kart->physicsSettings->IsOwnKart())
        LoseCleanDrivingBonus();
}

void PartHelper::OnCoinCollected(Ref<MultiplayerCar> car) {
    // Coins of other players raise the event too, and they must not start a boost.
    if (CoinCollectBoostValues && car && car->GetPlayer()->IsMe)
        StartPartBoost(*car, *CoinCollectBoostValues);
}

void PartHelper::OnSlipStream(float time, Ref<MultiplayerCar> car) {
    const float period = SlipStreamBoostTriggerTime;
    // The remainder falls when a multiple of the period has been passed. With a period of 0.99,
    // going from 0.98 to 1.00 takes it from 0.98 to 0.01 and gives a boost; from 1.00 to 1.02 it
    // only rises. The first condition covers a new slipstream: a drop from 0.9 to 0.02 is a
    // restart, not a full period.
    const bool periodIsOver = time >= period && std::fmod(time, period) < std::fmod(lastSlipStreamTime, period);
    if (SlipStreamBoostValues && periodIsOver)
        StartPartBoost(*car, *SlipStreamBoostValues);
    // Stored even when no boost starts, as the next event is compared with this one.
    lastSlipStreamTime = time;
}

void PartHelper::OnGroundStateChanged(bool grounded, Ref<MultiplayerCar> car) {
    if (!AirBoostValues)
        return;
    // The length of 10 is only an upper limit, since touching the ground ends the boost by its id.
    if (grounded)
        car->Get<KartBoostController>()->EndBoost(airBoostID);
    else
        StartPartBoost(*car, {10, (*AirBoostValues)[0], (*AirBoostValues)[1]}, airBoostID);
}
