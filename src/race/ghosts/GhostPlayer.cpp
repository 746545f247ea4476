/*
 * Drives a kart along recorded samples instead of by physics. `AssignGhost` must come before the
 * race starts: it stores the recording and switches the driving components off. From the race's
 * start each fixed step turns the time gone by into a place between two samples, sets the pose
 * there and passes speed, steering, drift and boosts to the kart's controllers. Playback ends with
 * the race or with the samples, and in the latter case either the menu loads or the computer
 * driver takes over.
 */
#include "race/ghosts/GhostPlayer.h"

#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "net/game/GameHelper.h"
#include "net/game/InterpolateData.h"
#include "net/game/MultiplayerCar.h"
#include "net/game/MyInterpolateController.h"
#include "race/ai/KartAIController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"

#include <algorithm>

void GhostPlayer::OnCreate() {
    rb = Get<Body>();
    interpolateData = Get<InterpolateData>();
    physicsController = Get<KartPhysicsController>();
    driftController = Get<DriftController>();
    boostController = Get<KartBoostController>();
    RaceController::OnRaceStart.Add(this, &GhostPlayer::StartRace);
    RaceController::OnRaceEnd.Add(this, &GhostPlayer::EndRace);
}

void GhostPlayer::AssignGhost(GhostData ghost) {
    ghostData = std::move(ghost);
    // `at` throws on a ghost without lap times, and further down on one without samples, so both
    // lists need an entry.
    laplimit = ghostData.lapTimes.at(0);
    countingLaps = GameManager::gameType == GameType::GHOST && ghostData.lapTimes.size() > 1;
    SetDriving(false);
    rb->SetPose(ghostData.data.at(0).position, ghostData.data.at(0).rotation);
    physicsController->InitInterpolation();
}

void GhostPlayer::SetMaterials(GhostLook ghostLook) {
    look = std::move(ghostLook);
    fade = true;
}

// Switches the components that move the kart by themselves, so that they don't work against the
// replayed poses. Collisions are ignored for as long as it does not drive.
void GhostPlayer::SetDriving(bool drives) {
    physicsController->SetEnabled(drives);
    Get<KartInputController>()->SetEnabled(drives);
    driftController->SetEnabled(drives);
    object->InChildren<MyInterpolateController>()->SetEnabled(drives);
    Get<KartPhysicsHelper>()->ignoreCollision = !drives;
}

void GhostPlayer::StartRace() {
    // `SetDriving(false)` has switched this off, but the replay hands its poses to
    // `interpolateData`, so it is needed again while the rest stays off.
    object->InChildren<MyInterpolateController>()->SetEnabled(true);
    raceStartTime = Time::Now();
    playback = !ghostData.data.empty();
}

void GhostPlayer::EndRace() {
    // After `RunOut` the kart may already be driven by the computer, and must not be stopped here.
    if (!playback)
        return;
    StopReplay();
    physicsController->SetVelocity(Vec3::zero);
    physicsController->UpdateVelocity();
}

/// Left between its last two poses, the kart would be drawn trembling to and fro.
void GhostPlayer::StopReplay() {
    playback = false;
    driftController->HandleGhostDrift(false);
    // A default sample has every boost off, so those still running are ended.
    ReplayBoosts({});
    physicsController->InitInterpolation();
}

void GhostPlayer::OnFixedStep() {
    if (!playback)
        return;
    // With a step of 0.02 s and an interval of 3, samples lie 0.06 s apart: 0.15 s into the race
    // gives 2.5, which is index 2 and a share of 0.5.
    const double sampleTime = std::max(Time::Now() - raceStartTime, 0.0) / ghostData.SampleTime();
    const auto index = static_cast<std::size_t>(sampleTime);
    // `Replay` also reads the sample after `index`. Of ten samples, index 8 is the last that can
    // be played.
    if (index + 1 >= ghostData.data.size())
        return RunOut();
    if (countingLaps && RaceController::Instance()->GetElapsedTime() >= laplimit)
        CountLap();
    Replay(index, static_cast<float>(sampleTime - static_cast<double>(index)));
}

void GhostPlayer::Replay(std::size_t index, float share) {
    const std::vector<GhostDataSample>& samples = ghostData.data;
    const GhostDataSample &from = samples[index], &to = samples[index + 1];

    interpolateData->interpolatePositionFrom = transform->Position();
    interpolateData->interpolateRotationFrom = transform->Rotation();
    interpolateData->interpolatePositionTo = Lerp(from.position, to.position, share);
    interpolateData->interpolateRotationTo = Slerp(from.rotation, to.rotation, share);
    rb->SetPose(interpolateData->interpolatePositionTo, interpolateData->interpolateRotationTo);
    // The pose is set anew each step, so the body must not drift on by a velocity of its own.
    rb->velocity = rb->angularVelocity = Vec3::zero;

    const Vec3 way = to.position - from.position;
    // The speed blends from this stretch to the next, so it doesn't jump at a sample. Stretches of
    // 0.6 m and 1.2 m at a share of 0.5 give 0.9 m in 0.06 s, or 15 m/s. The last stretch has no
    // successor and keeps its speed.
    const Vec3 nextWay = index + 2 < samples.size() ? samples[index + 2].position - to.position : way;
    physicsController->physicsSettings->SteerInput = Lerp(from.input, to.input, share);
    physicsController->SetVelocity(Lerp(way, nextWay, share) / ghostData.SampleTime());
    physicsController->UpdateValues();
    physicsController->UpdateVelocity();

    driftController->HandleGhostDrift(to.isDrifting);
    ReplayBoosts(to);
}

void GhostPlayer::ReplayBoosts(const GhostDataSample& sample) {
    const auto follow = [&](bool& isOn, bool shallBeOn, BoostType type) {
        // `exchange` stores the new state and returns the old one, so a boost is started or ended
        // once per change and not at every step.
        if (std::exchange(isOn, shallBeOn) == shallBeOn)
            return;
        if (shallBeOn)
            boostController->StartGhostBoost(type);
        else
            boostController->EndGhostBoost(type);
    };
    follow(itemBoostOn, sample.isItemBoostOn, BoostType::ITEM);
    follow(padBoostOn, sample.isPadBoostOn, BoostType::PAD);
    follow(landBoostOn, sample.isLandingBoostOn, BoostType::LAND);
}

// For laps of 30, 28 and 29 s, the first call moves the limit from 30 to 58 and raises 2. The
// second raises 3 and ends the counting, which keeps the index into `lapTimes` within its range.
void GhostPlayer::CountLap() {
    ++lapCount;
    countingLaps = lapCount + 1 < ghostData.lapTimes.size();
    laplimit += ghostData.lapTimes[lapCount];
    OnFinishedLap.Raise(static_cast<int>(lapCount) + 1);
}

void GhostPlayer::RunOut() {
    Log::Info("Ran out of ghost data!");
    StopReplay();
    if (GameManager::gameType == GameType::GHOST)
        return LevelManager::Instance()->LoadMenu();
    // The kart's components must be running again before the computer driver gets to steer them.
    SetDriving(true);
    Get<MultiplayerCar>()->GetPlayer()->IsBot = true;
    Get<KartAIController>()->ActivateAI(true, -1);
}

void GhostPlayer::OnLateFrame() {
    constexpr float opacityPerMetre = 0.02f;
    const Ref<SceneObject> playerKart = fade ? GameHelper::Instance()->GetPlayer()->Kart() : nullptr;
    if (!playerKart)
        return;
    const float distance = Distance(playerKart->transform->Position(), transform->Position());
    // At 0.02 per metre the ghost is faintest up to 7.5 m, has 0.2 at 10 m and reaches its full
    // tint from 25 m on.
    look.SetOpacity(std::clamp(distance * opacityPerMetre, GhostLook::faintest, GhostLook::tint.a));
}
