/*
 * Holds a list of timed boosts and turns it, on each ManualFixedUpdate, into the speed,
 * acceleration and offroad factors handed to KartPhysicsSettings. Boosts are put on the list by
 * drift, ground, trigger and damage events and by outside callers; the next fixed update announces
 * them and later ones run their timers down. During a drift, one gathered amount drives two
 * separate ladders, the boost stages that decide the reward and the spark stages that show
 * progress. The battery joins in through coinFactor, which is added to the speed bonus like one
 * more boost.
 */
#include "kart/physics/KartBoostController.h"

#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/PartHelper.h"
#include "net/room/Player.h"
#include "presentation/sound/HapticsManager.h"
#include "presentation/sound/SoundManager.h"
#include "weapons/core/DamageController.h"

#include <algorithm>

namespace {

using BoostDef = KartBoostController::BoostDef;

const BoostDef padBoost{
    .boostTime = 0.7f, .speedFactor = 1.04f, .accelerationFactor = 1.05f, .offroadFactor = 1, .effectIntensity = 0.9f};
const BoostDef landingBoost{
    .boostTime = 0.5f, .speedFactor = 1.1f, .accelerationFactor = 1.1f, .offroadFactor = 1, .effectIntensity = 0.9f};
// This one and gentleBoost have no duration. Whoever copies them must set boostTime, or the boost
// ends on the step after its announcement.
const BoostDef itemBoost{
    .speedFactor = 1.15f, .accelerationFactor = 1.15f, .offroadFactor = 1, .effectIntensity = 0.75f};
const BoostDef gentleBoost{
    .speedFactor = 1.05f, .accelerationFactor = 1.05f, .offroadFactor = 0.5f, .effectIntensity = 0.1f};

// Compared with the ID of the authored drift stages. A stage with another ID still works but has
// no sound, and its hold time is not scaled by PurpleBoostWindow.
constexpr std::string_view firstSparks = "STAGE1";
constexpr std::string_view windowSparks = "STAGE2_SPECIAL";

bool IsDriftBoost(BoostType type) {
    return type == BoostType::DRIFT_BLUE || type == BoostType::DRIFT_YELLOW || type == BoostType::DRIFT_RED;
}

bool IsStartBoost(BoostType type) {
    return type == BoostType::START_1 || type == BoostType::START_2 || type == BoostType::START_3;
}

} // namespace

Event<> KartBoostController::OnPlayerPadBoost;

void KartBoostController::BoostStageDef::Describe(Description<BoostStageDef>& d) {
    d.Field("amountRequired", &BoostStageDef::amountRequired);
    d.Field("boostLength", &BoostStageDef::boostLength);
    d.Field("hasExtraBoost", &BoostStageDef::hasExtraBoost);
    d.Field("extraTime", &BoostStageDef::extraTime);
    d.Field("boostAccelerationFactor", &BoostStageDef::boostAccelerationFactor);
    d.Field("boostSpeedFactor", &BoostStageDef::boostSpeedFactor);
    d.Field("boostType", &BoostStageDef::boostType);
}

void KartBoostController::DriftStageDef::Describe(Description<DriftStageDef>& d) {
    d.Field("ID", &DriftStageDef::ID);
    d.Field("startAmount", &DriftStageDef::startAmount);
    d.Field("useTimer", &DriftStageDef::useTimer);
    d.Field("time", &DriftStageDef::time);
}

void KartBoostController::Describe(Description<KartBoostController>& d) {
    d.Field("boostStages", &KartBoostController::boostStages);
    d.Field("driftStages", &KartBoostController::driftStages);
    d.Field("landingBoostThresholdTime", &KartBoostController::landingBoostThresholdTime);
    d.Field("padBoostInterval", &KartBoostController::padBoostInterval);
}

BoostEffect KartBoostController::GetBoostEffect(BoostType type) {
    switch (type) {
    case BoostType::START_3:
    case BoostType::DRIFT_RED:
        return BoostEffect::LARGE;
    case BoostType::ITEM:
    case BoostType::START_2:
    case BoostType::DRIFT_YELLOW:
        return BoostEffect::MEDIUM;
    // Pads, landings, START_1 and DRIFT_BLUE end up here.
    default:
        return BoostEffect::SMALL;
    }
}

void KartBoostController::OnCreate() {
    physicsSettings = Get<KartPhysicsSettings>();
    kartPhysics = Get<KartPhysicsController>();
    boostLayer = Layer::Named("boosts");
    // Only saves reallocations; neither number is a limit.
    boosts.reserve(20);
    driftBoosts.reserve(128);
}

void KartBoostController::OnStart() {
    // Drift controller and battery are optional: without them there are no drift boosts and
    // coinFactor stays at 1. The kart physics must be there.
    if (const Ref<DriftController> drift = Get<DriftController>()) {
        drift->OnDriftStart.Add(this, &KartBoostController::OnDriftStart);
        drift->OnDriftStay.Add(this, &KartBoostController::OnDriftStay);
        drift->OnDriftEnd.Add(this, &KartBoostController::OnDriftEnd);
    }
    if (const Ref<KartBatteryController> battery = Get<KartBatteryController>())
        battery->OnChargeChanged.Add(this, &KartBoostController::OnChargeChanged);
    kartPhysics->OnGroundStateChanged.Add(this, &KartBoostController::OnGroundStateChanged);
    DamageController::OnTakeDamage.Add(this, &KartBoostController::OnTakeDamage);
}

void KartBoostController::OnDestroy() {
    // This event is static and would go on calling a kart that is gone.
    DamageController::OnTakeDamage.Remove(this, &KartBoostController::OnTakeDamage);
}

bool KartBoostController::IsPlayer() const {
    return physicsSettings->IsOwnKart();
}

void KartBoostController::PlayForPlayer(std::string_view sound) const {
    if (IsPlayer())
        SoundManager::PlaySound2D(sound);
}

// Running boosts

void KartBoostController::ManualFixedUpdate() {
    const float dt = Time::FixedStep();
    if (!grounded)
        landingBoostTimer += dt;
    padBoostTimer += dt;
    // Must come before the intensity and the factors are worked out, so that boosts that ran out
    // in this step no longer count in either.
    AdvanceBoosts(dt);
    if (isBoosting)
        OnBoostUpdate.Raise(GetBoostIntensity());
    UpdateFactors(dt);
}

void KartBoostController::AdvanceBoosts(float dt) {
    // Worked out anew each step. It turns true only for boosts announced in an earlier step, and
    // stays true for the step in which the last one ends.
    isBoosting = false;
    // Goes backwards because RemoveBoost erases at the index; the boosts still to be visited keep
    // their places.
    for (std::size_t index = boosts.size(); index-- > 0;) {
        BoostDef& boost = boosts[index];
        // The first step only announces the boost, and its time starts to count with the next.
        if (!boost.boosting) {
            boost.boosting = true;
            OnBoostStart.Raise(boost.boostType);
            continue;
        }
        isBoosting = true;
        boost.boostTimer += dt;
        if (boost.boostTimer >= boost.boostTime)
            RemoveBoost(index);
    }
}

void KartBoostController::UpdateFactors(float dt) {
    // Bonuses are added, not multiplied: a coinFactor of 1.05 with speed factors of 1.04 and 1.15
    // gives 0.24, and so a target of 1.24 at a nitro strength of 1. Boosts not yet announced count
    // as well.
    float speedBonus = coinFactor - 1, accelerationBonus = 0, offroad = 0;
    for (const BoostDef& boost : boosts) {
        speedBonus += boost.speedFactor - 1;
        accelerationBonus += boost.accelerationFactor - 1;
        offroad += boost.offroadFactor;
    }
    const float nitro = physicsSettings->GetNitroStrength();
    // Nitro strength scales the battery's share too, since coinFactor is part of speedBonus. At 0
    // the target is plain 1.
    const float speedTarget = nitro * speedBonus + 1;

    // The speed of a boost comes at once and goes slowly.
    maxSpeedFactor =
        isBoosting ? Lerp(maxSpeedFactor, speedTarget, 10 * dt) : MoveTowards(maxSpeedFactor, speedTarget, 0.25f * dt);
    accelerationFactor = Lerp(accelerationFactor, nitro * accelerationBonus + 1, 10 * dt);
    // Moves at a fixed pace, from 0 to 1 in 0.2 seconds. The sum isn't capped here, so two boosts
    // with 1 and 0.5 aim at 1.5.
    offroadFactor = MoveTowards(offroadFactor, offroad, 5 * dt);
    physicsSettings->SetBoostValues(accelerationFactor, maxSpeedFactor, offroadFactor);
    if (isBoosting && kartPhysics->GetSpeedT() < 0.6f)
        physicsSettings->MultiplyAccelerationBoost(2.5f);
}

void KartBoostController::RemoveBoost(std::size_t index) {
    // Copied first, as the erase destroys the boost. The event comes last, so that listeners find
    // the list without it.
    const BoostType type = boosts[index].boostType;
    boosts.erase(boosts.begin() + static_cast<std::ptrdiff_t>(index));
    OnBoostEnd.Raise(type);
}

void KartBoostController::StartItemBoost(BoostType type, float length, bool gradual, std::string id) {
    PlayForPlayer("ITEM_NITRO");
    // The copy keeps the factors of the template; type, id and length come from the caller.
    // Gradual boosts give a third of the speed bonus, 0.05 against 0.15.
    BoostDef boost = gradual ? gentleBoost : itemBoost;
    boost.boostType = type;
    boost.id = std::move(id);
    boost.boostTime = length;
    StartBoost(std::move(boost));
}

// Only queues the boost; OnBoostStart follows from the next AdvanceBoosts. Boosts of the same type
// or id don't replace each other but run side by side.
void KartBoostController::StartBoost(BoostDef boost) {
    PlayForPlayer("BOOST");
    if (IsStartBoost(boost.boostType))
        startBoostType = boost.boostType;
    boosts.push_back(std::move(boost));
}

BoostDef* KartBoostController::GetBoost(std::string_view id) {
    // With several boosts of the same id this finds the one started first, so EndBoost ends just
    // that one.
    const auto found = std::ranges::find(boosts, id, &BoostDef::id);
    return found == boosts.end() ? nullptr : &*found;
}

void KartBoostController::EndBoost(std::string_view id) {
    // The distance from the start of the vector is the index. An unknown id does nothing.
    if (const BoostDef* boost = GetBoost(id))
        RemoveBoost(static_cast<std::size_t>(boost - boosts.data()));
}

void KartBoostController::ClearBoosts() {
    // Uses RemoveBoost instead of clearing the vector, so that OnBoostEnd is raised for each
    // boost.
    while (!boosts.empty())
        RemoveBoost(boosts.size() - 1);
}

BoostEffect KartBoostController::GetHighestBoost() const {
    BoostEffect highest = BoostEffect::NO_EFFECT;
    for (const BoostDef& boost : boosts)
        if (boost.boosting)
            highest = std::max(highest, GetBoostEffect(boost.boostType));
    return highest;
}

float KartBoostController::GetBoostIntensity() const {
    float sum = 0;
    for (const BoostDef& boost : boosts)
        sum += boost.effectIntensity;
    // Intensities add up and are cut at 1: a pad at 0.9 with an item at 0.75 gives 1, not 1.65.
    return Clamp01(sum);
}

void KartBoostController::GetBoostStatuses(bool& drift, bool& pad, bool& item, bool& landing) const {
    for (const BoostDef& boost : boosts) {
        if (!boost.boosting)
            continue;
        drift |= IsDriftBoost(boost.boostType);
        pad |= boost.boostType == BoostType::PAD;
        item |= boost.boostType == BoostType::ITEM;
        landing |= boost.boostType == BoostType::LAND;
    }
}

bool KartBoostController::HasBoostEscape() const {
    // Doesn't ask whether the boost has been announced, so it holds from the moment one is queued.
    return std::ranges::any_of(boosts, [](const BoostDef& boost) {
        return boost.boostType == BoostType::DRIFT_YELLOW || boost.boostType == BoostType::DRIFT_RED;
    });
}

// Boosts from drifts

const KartBoostController::BoostStageDef* KartBoostController::CurrentBoostStage() const {
    // The index is 0 both before any stage and in the first one; only hasBoostStage tells them
    // apart.
    return hasBoostStage ? &boostStages[static_cast<std::size_t>(currentBoostStageIndex)] : nullptr;
}

bool KartBoostController::HasBestDriftBoost() const {
    const BoostStageDef* stage = CurrentBoostStage();
    return stage && stage->hasExtraBoost && extraTimer < stage->extraTime;
}

// The two stage timers need no reset here: extraTimer and sparkTimer restart when a stage is
// reached and aren't used before that.
void KartBoostController::OnDriftStart() {
    driftBoostAmount = 0;
    hasBoostStage = false;
    currentBoostStageIndex = 0;
    currentSparkStage = -1;
    useTimer = false;
    OnSparkStateChanged.Raise(currentSparkStage);
}

void KartBoostController::OnDriftStay(float side) {
    const float dt = Time::FixedStep();
    // The clamp keeps the gain between 0.1 and 1 per second, so even a drift with almost no side
    // movement makes progress and two seconds at full side gather 2.
    driftBoostAmount += 2 * Clamp(side, 0.05f, 0.5f) * dt;
    // Sparks are checked before they are held, so a stage reached now starts its hold in this same
    // step.
    CheckBoostStage(dt);
    CheckSparkStage();
    HoldSparkStage(dt);
}

void KartBoostController::OnDriftEnd(bool normalEnd) {
    // A drift that is broken off, or that ends before the first stage, earns nothing.
    if (const BoostStageDef* stage = CurrentBoostStage(); stage && normalEnd)
        StartDriftBoost(*stage);
}

/// A part brings the first stage forward; the others keep their distance to it.
float KartBoostController::Required(float authoredAmount) const {
    const std::optional<float>& firstStage = physicsSettings->Parts().BlueBoostGeneration;
    if (!firstStage || boostStages.empty())
        return authoredAmount;
    // With authored stages at 1 and 2.5 and a part that sets the first to 0.6, both move down by
    // 0.4, to 0.6 and 2.1. Spark stages go through here too and shift by the same 0.4. Nothing
    // falls below 0.
    return std::max(0.0f, authoredAmount - (boostStages.front().amountRequired - *firstStage));
}

void KartBoostController::CheckBoostStage(float dt) {
    const BoostStageDef* before = CurrentBoostStage();
    float amount = driftBoostAmount;
    // Continues after the stage already held, so a drift never drops back to a lower one.
    for (int index = before ? currentBoostStageIndex + 1 : 0; index < std::ssize(boostStages); ++index) {
        const float required = Required(boostStages[static_cast<std::size_t>(index)].amountRequired);
        if (amount < required)
            continue;
        // Counts only within this call, when one step could reach several stages; the next call
        // starts from the full amount again.
        amount -= required;
        hasBoostStage = true;
        currentBoostStageIndex = index;
        extraTimer = 0;
    }
    // Tests the stage held when the step began, so a first stage reached just now starts its
    // window at 0.
    if (before && before->hasExtraBoost)
        extraTimer += dt;
}

void KartBoostController::CheckSparkStage() {
    const DriftStageDef* reached = nullptr;
    // One step may pass several stages, but a stage with useTimer stops the loop and blocks later
    // ones until HoldSparkStage releases it.
    for (int index = currentSparkStage + 1; index < std::ssize(driftStages) && !useTimer; ++index) {
        const DriftStageDef& stage = driftStages[static_cast<std::size_t>(index)];
        if (driftBoostAmount <= Required(stage.startAmount))
            continue;
        reached = &stage;
        currentSparkStage = index;
        sparkTimer = 0;
        useTimer = stage.useTimer;
    }
    // Only the last stage reached in this step is heard and reported; any passed on the way stay
    // silent.
    if (!reached)
        return;
    if (reached->ID == firstSparks)
        PlayForPlayer("DRIFT1");
    else if (reached->ID == windowSparks)
        PlayForPlayer("DRIFT2");
    OnSparkStateChanged.Raise(currentSparkStage);
}

void KartBoostController::HoldSparkStage(float dt) {
    if (!useTimer)
        return;
    const DriftStageDef& stage = driftStages[static_cast<std::size_t>(currentSparkStage)];
    sparkTimer += dt;
    // The part stretches only the windowSparks stage: a time of 0.4 with a window factor of 1.5
    // holds for 0.6 seconds. Once this turns false, the next CheckSparkStage may move on.
    useTimer = sparkTimer < stage.time * (stage.ID == windowSparks ? physicsSettings->Parts().PurpleBoostWindow : 1);
}

void KartBoostController::StartDriftBoost(const BoostStageDef& stage) {
    const PartEffects& parts = physicsSettings->Parts();
    // The window is measured from reaching the stage: an extraTime of 0.3 with a factor of 1.5
    // accepts a release up to 0.45 seconds later.
    const bool perfect = stage.hasExtraBoost && extraTimer <= stage.extraTime * parts.PurpleBoostWindow;
    // The 1.07 applies to the whole factor, the part only to what lies above 1. A stage speed of
    // 1.2 becomes 1.284 when perfect, and a DriftBoostScalar of 1.5 makes that 1.426.
    const float speed = perfect ? stage.boostSpeedFactor * 1.07f : stage.boostSpeedFactor;
    const BoostDef boost{.boostType = perfect ? BoostType::DRIFT_RED : stage.boostType,
                         .boostTime = perfect ? stage.boostLength * 1.3f * parts.PurpleBoostLength : stage.boostLength,
                         .speedFactor = parts.DriftBoostScalar * (speed - 1) + 1,
                         .accelerationFactor = stage.boostAccelerationFactor,
                         .offroadFactor = 0.5f,
                         .effectIntensity = 0.9f};
    // Added directly and not through StartBoost, which would play the general boost sound on top
    // of the drift sounds below.
    boosts.push_back(boost);
    // A separate copy for GetDriftBoosts; its timer and announced flag stay as they are now.
    driftBoosts.push_back(boost);

    if (boost.boostType == BoostType::DRIFT_BLUE)
        PlayForPlayer("DRIFT_BOOST1");
    else if (boost.boostType == BoostType::DRIFT_YELLOW)
        PlayForPlayer("DRIFT_BOOST2");
    else if (boost.boostType == BoostType::DRIFT_RED)
        PlayForPlayer("DRIFT_BOOST3");
}

// Boosts from pads, landings and hits

void KartBoostController::OnTrigger(Phase phase, Ref<Collider> other) {
    // Enter, Stay and Exit all ask for a boost. A kart that remains on a pad gets a new one
    // whenever padBoostInterval has passed, and as each lasts 0.7 seconds, they add up.
    if (other->object->GetLayer() != boostLayer)
        return;
    StartPadBoost();
    // The next pad works at once, however close it lies.
    if (phase == Phase::Exit)
        padBoostTimer = padBoostInterval;
}

void KartBoostController::StartPadBoost() {
    // Limits how often pads count, whichever pad it is. A request that comes too early is dropped
    // and doesn't restart the wait.
    if (padBoostTimer < padBoostInterval)
        return;
    padBoostTimer = 0;
    if (IsPlayer()) {
        OnPlayerPadBoost.Raise();
        HapticsManager::PlayHaptic(ZestHapticType::Boost);
    }
    StartBoost(padBoost);
}

void KartBoostController::OnGroundStateChanged(bool isGrounded) {
    // Stored before any return, because ManualFixedUpdate relies on it to count air time.
    grounded = isGrounded;
    if (!grounded || landingBoostTimer < landingBoostThresholdTime)
        return;
    // Cleared before the offroad check, so a landing off the road uses up the air time without a
    // reward.
    landingBoostTimer = 0;
    if (kartPhysics->IsOffroad())
        return;
    ++landingBoostsCount;
    StartBoost(landingBoost);
}

void KartBoostController::OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, std::string) {
    const float length = physicsSettings->Parts().BoostOnEnemyHit;
    // Parts without this bonus stop at the first test. Hitting oneself earns nothing.
    if (length <= 0 || shooterID != physicsSettings->GetPlayer()->ID || targetID == shooterID)
        return;
    BoostDef boost = gentleBoost;
    // Makes GetBoostStatuses report it as a landing, though landingBoostsCount doesn't rise.
    boost.boostType = BoostType::LAND;
    boost.id = "ENEMY_HIT";
    boost.boostTime = length;
    StartBoost(std::move(boost));
}
