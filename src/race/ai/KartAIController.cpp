/*
 * Drives a kart by computer: each fixed step turns the road ahead into an aim point, and the aim
 * into steering, a sideways correction and drifts. SetAIDef chooses the driver, ActivateAI applies
 * its skills, and the following fixed step gathers shortcuts and rival karts before any driving
 * happens. The stages of a step share `view` and must keep their order, as later ones read what
 * earlier ones wrote. Late frames smooth a separate steering value and let the lane wander. Race
 * events roll for the start boost and hand a finished kart to the computer.
 */
#include "race/ai/KartAIController.h"

#include "core/FrameDistributor.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/KartResetController.h"
#include "kart/physics/WheelController.h"
#include "kart/track/SplineSampler.h"
#include "net/game/GameHelper.h"
#include "presentation/emotes/VanityActionManager.h"
#include "race/ai/DrivingLaneController.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/core/SceneReferences.h"
#include "race/core/ShortcutDef.h"
#include "weapons/ai/WeaponAIController.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"

namespace {

/// How far it looks ahead on the main road, at a standstill and at top speed.
constexpr float minAimOffset = 7;
constexpr float maxAimOffset = 25;
/// A kart whose squared way in a step stays below this for `resetTime` seconds is stuck.
constexpr float leastSquaredMove = 0.05f;
constexpr float resetTime = 3;
constexpr float fakeSteerTime = 0.7f;
constexpr float fakeSteerLimit = 0.8f;
constexpr int wheelInterval = 3;
constexpr int rubberbandInterval = 20;

bool IsCameraResetting() {
    return CameraFollowController::Instance() && CameraFollowController::Instance()->isReseting;
}

} // namespace

void KartAIController::Describe(Description<KartAIController>& d) {
    d.Field("steeringCurve", &KartAIController::steeringCurve);
    d.Field("obstacleLayer", &KartAIController::obstacleLayer);
}

void KartAIController::OnCreate() {
    kartPhysics = Get<KartPhysicsController>();
    physicsSettings = Get<KartPhysicsSettings>();
    driftController = Get<DriftController>();
    boostController = Get<KartBoostController>();
    battery = Get<KartBatteryController>();
    weaponController = Get<WeaponController>();
    weaponAI = Get<WeaponAIController>();
    damageController = Get<DamageController>();
    lapCheck = Get<LapCheck>();
    laneController = Get<DrivingLaneController>();
    view.markers = obstacleLayer;
}

void KartAIController::OnStart() {
    RaceController::OnRaceStart.Add(this, &KartAIController::OnRaceStart);
    RaceController::OnRaceEnd.Add(this, &KartAIController::OnRaceEnd);
    // This event is shared by all karts, so its handler has to filter out the others; the position
    // event below belongs to this kart's own LapCheck.
    LapCheck::OnPlayerFinished.Add(this, &KartAIController::OnPlayerFinished);
    lapCheck->OnPositionChanged.Add(this, &KartAIController::OnPositionChanged);
}

// An empty definition is replaced by a random one. Only the speed factor takes effect here; the
// other skills wait for ActivateAI, so this has to be called first.
void KartAIController::SetAIDef(Ref<AIDef> definition) {
    aiDef = definition ? std::move(definition) : AIDef::CreateDefault();
    UpdateBotSpeedMultiplier(aiDef->speedMultiplier);
}

void KartAIController::SetDynamicBot(float difficulty, float difficultyVariance, float upgrades,
                                     float speedMultiplier) {
    SetAIDef(AIDef::CreateDynamic(difficulty, difficultyVariance, upgrades, speedMultiplier));
}

void KartAIController::UpdateBotSpeedMultiplier(float multiplier) {
    physicsSettings->SetBotSpeedMultiplier(multiplier);
}

void KartAIController::SetRaycastInterval(int interval) {
    for (const Ref<WheelController>& wheel : kartPhysics->wheels)
        wheel->raycastInterval = interval;
}

void KartAIController::ActivateAI(bool activate, float overrideRandom) {
    // The end of the race must not take over the karts of other players and of ghosts.
    if (RaceController::Instance()->raceState == RaceState::FINISHED && !lapCheck->IsMe() && !aiActive)
        return;
    // However often the AI is switched, this block runs once; otherwise the rubberband update
    // would be registered again each time.
    if (!std::exchange(init, true)) {
        SetRaycastInterval(wheelInterval);
        FrameDistributor::Instance()->AddFixedMethod(this, &KartAIController::UpdateRubberband, rubberbandInterval);
    }
    Log::Info(activate ? "Activate AI: True" : "Activate AI: False");
    aiActive = activate;
    laneController->SetEnabled(activate);
    weaponAI->SetEnabled(activate);
    if (activate) {
        // Makes the next fixed step gather the scene's shortcuts and the other karts afresh.
        initFollow = false;
        SetSkills(overrideRandom);
    } else {
        // UpdateTightFollow no longer runs to replace its last nudge, so it is cleared here.
        kartPhysics->SetAiTightFollow(Vec3::zero);
    }
}

// `overrideRandom` sets the drift skill only when there is no definition; a negative value then
// means that it is drawn by lot.
void KartAIController::SetSkills(float overrideRandom) {
    float driftSkill = overrideRandom;
    if (aiDef) {
        laneController->SetDifficulty(aiDef.Get());
        if (!keepsKartStats)
            physicsSettings->SetAIStats(aiDef->kartUpgrades);
        driftSkill = aiDef->driftDifficulty;
        route.shortcutStartWindow = aiDef->shortcutStartWindow;
    } else if (overrideRandom < 0) {
        driftSkill = Random::rules.Float();
    }
    // Higher skill lowers both limits, so a good driver drifts in gentler bends and holds on until
    // the road is straighter. A skill of 0.5 gives 17 to start and 2.25 to end. The start limit
    // stays above the end limit at skills from 0 to 1, which keeps a drift from ending as soon as
    // it begins.
    driftStartSensitivity = Lerp(30, 4, driftSkill);
    driftEndSensitivity = Lerp(4, 0.5f, driftSkill);
    bestBoostSensitivity = aiDef ? aiDef->driftBoostDifficulty : Random::rules.Float();
    attraction.SetChances(aiDef.Get());
    route.shortcutDifficulty = aiDef ? aiDef->shortcutDifficulty : Random::rules.Float();
}

void KartAIController::OnFixedStep() {
    if (!aiActive)
        return;
    // Preparation takes a step of its own and is tried again in each step until the scene is
    // ready.
    if (!initFollow) {
        InitFollow();
        return;
    }
    if (!kartPhysics->IsEngineRunning())
        return;

    UpdateValues();
    CheckShortcuts();
    // After a reset the view still holds the old place, so the rest of the step is skipped.
    if (CheckStuck())
        return;
    // Attractors bend the aim first and obstacles last, so that avoidance works on the aim that
    // the kart would really take.
    const Vec3 aim = avoidance.CheckObstacles(view, CheckAttractors(GetAimPosition()));
    const int direction = UpdateSteering(aim);
    UpdateTightFollow(aim);
    UpdateManualDrift(direction);
}

void KartAIController::OnLateFrame() {
    UpdateFakeSteering();
    weaponAI->ManualLateUpdate();
    laneController->ManualLateUpdate();
}

void KartAIController::InitFollow() {
    const Ref<SceneReferences>& scene = SceneReferences::Instance();
    // While a scene loads, the room may already be the next race's.
    if (!scene || !scene->defaultSplineSampler || LevelManager::Instance()->IsLoading())
        return;
    initFollow = true;
    route.shortcuts = scene->shortcuts;
    // A kart already on a shortcut stays there. Otherwise this gives the route the main spline,
    // without which it can't be followed.
    if (!route.OnShortcut())
        route.SetUseShortcut(false);

    // The AI can be activated more than once, so the old list must go before the karts are added
    // again.
    avoidance.otherKarts.clear();
    for (const std::shared_ptr<Player>& member : GameHelper::Instance()->GetCurrentRoomPlayers()) {
        const Ref<SceneObject> kart = member->Kart();
        if (!kart)
            Log::Error("Player kart transform is null (KartAIController.InitFollow()), " +
                       RaceController::Whereabouts());
        else if (kart != object)
            avoidance.otherKarts.push_back(kart->Get<KartPhysicsController>());
    }
}

void KartAIController::UpdateValues() {
    // The old place is kept for CheckStuck. A second call in the same step would make a moving
    // kart look still.
    previousPosition = std::exchange(view.position, transform->Position());
    view.velocity = kartPhysics->GetVelocity();
    view.speedMult = kartPhysics->GetVelocityMagnitude() / kartPhysics->GetMaxSpeed();
}

void KartAIController::CheckShortcuts() {
    const bool wasOnShortcut = route.OnShortcut();
    view.here = route.CheckShortcuts(
        {view.position, lapCheck->GetSplineData(), weaponController->HasBoost(), damageController->takingDamage});
    // Comparing with the state before the call catches just the step of entry, so the weapon AI is
    // told once per shortcut.
    if (!wasOnShortcut && route.OnShortcut() && route.Shortcut()->requiresBoost)
        weaponAI->SetUseBoostAtShortcut();
}

bool KartAIController::CheckStuck() {
    // The limit is squared: 0.05 is a way of about 0.22 metres in a step. Damage or a camera reset
    // also sets the timer back, since the kart isn't to blame for standing still then.
    const bool isStill = SquaredDistance(view.position, previousPosition) < leastSquaredMove &&
                         !damageController->takingDamage && !IsCameraResetting();
    samePosTimer = isStill ? samePosTimer + Time::Delta() : 0;
    if (samePosTimer < resetTime)
        return false;
    // Gives the kart another full `resetTime` before it can be put back again.
    samePosTimer = 0;
    Get<KartResetController>()->ResetToTrack();
    Log::Info(fmt::format("{} RESET, BOT STUCK :(\nPos was: ({:.1f}, {:.1f}, {:.1f})", object->name, previousPosition.x,
                          previousPosition.y, previousPosition.z));
    return true;
}

Vec3 KartAIController::GetAimPosition() {
    const SplineSampler& spline = *route.Spline();
    const ShortcutDef* shortcut = OnShortcut() ? route.Shortcut().Get() : nullptr;
    // On the main road at half of top speed this is 16 metres, and the far sample lies at 32.
    const float look = shortcut ? Lerp(shortcut->minAimOffset, shortcut->maxAimOffset, view.speedMult)
                                : Lerp(minAimOffset, maxAimOffset, view.speedMult);
    const auto sampleAhead = [&](float metres) {
        const float percent = view.here.GetPercent() + metres / spline.SplineLength();
        // The main spline is a loop, so 0.99 plus 0.02 goes on at 0.01. A shortcut has an end and
        // its fraction isn't wrapped.
        return spline.Evaluate(percent > 1 && !shortcut ? percent - 1 : percent);
    };
    view.ahead = sampleAhead(look);
    const MySplineResult far = sampleAhead(2 * look);
    // Measures the bend as the angle, seen from the spline beside the kart, between the near and
    // the far sample. It is 0 on a straight road; steering and drifting both use it later in the
    // step.
    roadAngle = Angle(view.ahead.GetPosition() - view.here.GetPosition(), far.GetPosition() - view.here.GetPosition());
    view.farPoint = LaneOf(far);
    // Aiming midway between the two lane points makes the kart turn in before the bend reaches the
    // nearer one.
    return Lerp(LaneOf(view.ahead), view.farPoint, 0.5f);
}

Vec3 KartAIController::LaneOf(const MySplineResult& result) const {
    // Lanes are built from offsets along the main spline, so a shortcut is followed down its
    // middle.
    return OnShortcut() ? result.GetPosition() : laneController->GetLane(result);
}

Vec3 KartAIController::CheckAttractors(Vec3 aim) {
    if (OnShortcut()) {
        // Forgets a target chosen on the main road, which would otherwise still count as an
        // attraction on the shortcut.
        attraction.Drop();
        return aim;
    }
    return attraction.CheckAttractors(
        view, {laneController->GetDifficulty(), weaponController->HasWeapon(), battery->GetChargePercent()}, aim);
}

int KartAIController::UpdateSteering(Vec3 aim) {
    // Crossing with the up vector gives a level vector at right angles to the aim. The dot product
    // below is therefore near 0 when the kart points at the aim, and its sign tells to which side
    // it is off.
    const Vec3 leftOfAim = Cross(Normalise(aim - view.position).WithY(0), Vec3::up);
    // A quarter of the direction of travel is mixed in, so that a sliding kart is steered partly
    // by where it is going.
    const Vec3 heading = Normalise(Normalise(view.velocity) * 0.25f + transform->Forward() * 0.75f);
    const float error = Dot(leftOfAim, heading);
    // A road angle of 45 doubles the steering, and dodging doubles it again to 4.
    const float urgency = (IsDodging() ? 2.0f : 1.0f) * (roadAngle * 2 / 90 + 1);
    // The curve gets the size of the error without its sign, which is multiplied back in. The
    // result is also kept for UpdateFakeSteering.
    previousInputValue = Clamp(urgency * Sign(error) * steeringCurve.At(std::abs(error)) * 5, -1.5f, 1.5f);
    physicsSettings->SteerInput = previousInputValue;
    physicsSettings->AccelerationInput = 1;
    return static_cast<int>(Sign(error));
}

// Steering alone would be too loose for a narrow lane, so the kart is also nudged sideways.
void KartAIController::UpdateTightFollow(Vec3 aim) {
    const float tightness = OnShortcut() && route.Shortcut()->tightShortcut ? 3 : 1;
    // While the kart dodges or heads for an attractor, a pull to the lane would work against the
    // aim. The nudge is then not renewed, and the velocity correction is 2.5 times as strong
    // instead.
    const bool isOffLane = IsDodging() || attraction.IsAttracted();
    if (!isOffLane) {
        const Vec3 right = transform->Right();
        // The distance from the lane counts up to 2 metres to either side, so a kart thrown far
        // off isn't dragged back at a stroke.
        const float lateral = Clamp(Dot(right, LaneOf(view.here) - view.position), -2.0f, 2.0f);
        kartPhysics->SetAiTightFollow(right.WithY(0) * (lateral * tightness * Time::Delta() * view.speedMult));
    }
    const Vec3 sideways = Normalise(Cross(Vec3::up, view.velocity));
    // Only the sideways part of the difference is kept, so the correction turns the velocity and
    // hardly changes the pace.
    const Vec3 correction = Project(Normalise(aim - view.position) - Normalise(view.velocity), sideways);
    kartPhysics->SetVelocity(view.velocity + correction * (view.speedMult * tightness * (isOffLane ? 2.5f : 1)));
}

void KartAIController::UpdateManualDrift(int direction) {
    // The roll was made when the drift began, so the decision holds for all of it. With a
    // sensitivity of 0.7, about seven drifts in ten are ended for the best boost.
    const bool wantsBoost = boostController->HasBestDriftBoost() && bestBoostProbability < bestBoostSensitivity;
    if (driftController->IsDrifting() && (roadAngle < driftEndSensitivity || wantsBoost))
        driftController->ManualEndDrift();

    if (roadAngle > driftStartSensitivity && !driftController->IsDrifting() && driftController->CanStartDrift()) {
        driftController->ForceStartDrift(direction);
        bestBoostProbability = Random::rules.Float();
        // Restarts the flick in UpdateFakeSteering, which reads the direction stored below.
        fakeSteerTimer = 0;
        fakeDriftDir = static_cast<float>(direction);
    }
}

// A drift begins with a flick of the wheel, as a person's would.
void KartAIController::UpdateFakeSteering() {
    // Doubling makes small corrections show: an input of 0.3 becomes 0.6, and from 0.4 on the
    // limit of 0.8 holds.
    float steering = Clamp(previousInputValue * 2, -fakeSteerLimit, fakeSteerLimit);
    if (driftController->IsDrifting()) {
        // At the drift's start the full direction, 1 or -1, is added; over `fakeSteerTime` the
        // addition fades into the steering itself. The clamp below keeps the sum within the limit.
        if (fakeSteerTimer < fakeSteerTime)
            steering += Lerp(fakeDriftDir, steering, fakeSteerTimer / fakeSteerTime);
        fakeSteerTimer += Time::FixedStep();
    }
    fakeSteering = Clamp(Lerp(fakeSteering, steering, Time::Delta() * 5), -fakeSteerLimit, fakeSteerLimit);
}

void KartAIController::UpdateRubberband() {
    // As in SetSkills, a kart that keeps its own stats is left alone.
    if (aiDef && !keepsKartStats)
        physicsSettings->SetAIRubberband(*aiDef, lapCheck->GetRaceProgressT(), lapCheck->GetDistanceToPlayer());
}

void KartAIController::OnRaceStart() {
    if (!aiActive || !aiDef)
        return;
    // The weights are added up into limits, so they needn't sum to 1. Weights of 1, 2, 3, 3 and 1
    // give limits of 1, 3, 6 and 9 and a roll from 0 to 10; a roll of 4.5 gives START_2. Above the
    // last limit the kart damages itself.
    const float none = aiDef->nostartBoostChance;
    const float first = none + aiDef->startBoost1Chance;
    const float second = first + aiDef->startBoost2Chance;
    const float third = second + aiDef->startBoost3Chance;
    const float roll = Random::rules.Float(0, third + aiDef->startBoostExplosionChance);
    if (roll <= none)
        Log::Info("no ai boost");
    else if (roll <= first)
        boostController->StartItemBoost(BoostType::START_1, 1);
    else if (roll <= second)
        boostController->StartItemBoost(BoostType::START_2, 1.5f);
    else if (roll <= third)
        boostController->StartItemBoost(BoostType::START_3, 2);
    else
        damageController->ReceiveDamageThisClient(damageController->GetPlayerID(), "");
}

void KartAIController::OnPlayerFinished(Ref<LapCheck> finisher) {
    if (finisher != lapCheck || !finisher->IsLocal())
        return;
    // The new definition has to be in place before ActivateAI, which reads the skills from it. The
    // empty argument stands for a driver drawn by lot.
    SetAIDef(nullptr);
    ActivateAI(true);
    // Other local karts also go over to the computer, but only the player's own finish moves the
    // camera.
    if (finisher->IsMe())
        CameraFollowController::Instance()->SetSpectate();
}

void KartAIController::OnPositionChanged(int, int change) {
    // A positive change counts as places won. A kart without a player has no ID to show the emote
    // for, so it is passed over.
    if (VanityActionManager::Instance() && lapCheck->GetPlayer())
        VanityActionManager::Instance()->DoBotVanityAction(
            change > 0 ? BotEmoteEvent::WinPosition : BotEmoteEvent::LosePosition, lapCheck->GetPlayer()->ID, 0);
}
