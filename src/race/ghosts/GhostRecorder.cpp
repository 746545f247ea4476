/*
 * Records the kart at a steady interval of fixed steps and turns the samples into a ghost's text.
 * The race's start and end events switch the sampling on and off, and shortly after the end
 * `SaveRecording` picks one receiver: the developer's helper, the first career event or the
 * backend. `GetGhostData` adds track, laps, kart, character and drive zone to the samples at the
 * moment it is called.
 */
#include "race/ghosts/GhostRecorder.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartInputController.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/core/SceneReferences.h"
#include "race/ghosts/CareerGhostRecorderHelper.h"
#include "race/ui/UIController.h"

void GhostRecorder::OnCreate() {
    constexpr float longRace = 120;
    // Room for a sample at every step, 6000 at a step of 0.02 s, so the list needn't grow during a
    // usual race. The default interval fills a third of that in two minutes, and a longer drive
    // still fits, as the vector grows.
    ghostDataSamples.reserve(static_cast<std::size_t>(longRace / Time::FixedStep()));
    boostController = Get<KartBoostController>();
    driftController = Get<DriftController>();
    inputController = Get<KartInputController>();
    RaceController::OnRaceStart.Add(this, &GhostRecorder::StartRecording);
    RaceController::OnRaceEnd.Add(this, &GhostRecorder::EndRecording);
    UIController::OnExitButton.Add(this, &GhostRecorder::OnExitButton);
}

void GhostRecorder::SetFirstCareerTry() {
    // At a step of 0.02 s this is one sample a second. It has to be set before sampling begins,
    // since the ghost stores a single interval for all its samples.
    frameInterval = 50;
    isFirstCareerTry = true;
}

void GhostRecorder::StartRecording() {
    isRecording = true;
    Log::Info("Start recording ghost!");
}

void GhostRecorder::OnFixedStep() {
    if (!isRecording)
        return;
    // Starting from -1, the first step gives 0 and is sampled at once. With an interval of 3,
    // steps 1, 4, 7 and so on are kept.
    frame = (frame + 1) % frameInterval;
    if (frame != 0)
        return;
    GhostDataSample& sample = ghostDataSamples.emplace_back();
    sample.position = transform->Position();
    sample.rotation = transform->Rotation();
    // Fills the four flags of the new sample by reference.
    boostController->GetBoostStatuses(sample.isDriftBoostOn, sample.isPadBoostOn, sample.isItemBoostOn,
                                      sample.isLandingBoostOn);
    sample.isDrifting = driftController->IsDrifting();
    sample.input = inputController->GetLastSteerInput();
    sample.boostStage = boostController->CurrentBoostStageIndex();
    sample.sparkStage = boostController->CurrentSparkStage();
}

// Sampling stops and `OnFinishRecording` is raised at once, while the saving and its event follow
// a tenth of a second later. The samples stay unchanged in between.
void GhostRecorder::EndRecording() {
    isRecording = false;
    OnFinishRecording.Raise();
    Start([this]() -> Routine {
        co_await Seconds(0.1f);
        SaveRecording();
    });
}

void GhostRecorder::SaveRecording() {
    OnSaveRecording.Raise();
    // A helper that is recording comes before the other two, so such a drive is neither posted nor
    // treated as a first career try.
    if (const auto& developer = CareerGhostRecorderHelper::Instance(); developer && developer->Recording)
        return developer->EndRecording(GetGhostData().Text());
    if (isFirstCareerTry)
        return FirstCareerRecroded();
    Backend::Instance()->PostHighscore(
        LevelManager::Instance()->GetCurrentLevel()->trackID, KartManager::Instance()->GetSelectedKart()->kartID,
        Get<LapCheck>()->GetPlayerResult().totalTime, GetGhostData().Text(), [](const HttpRequest& answer) {
            Log::Info(answer.IsSuccess() ? "Highscore post: True" : "Highscore post: False");
        });
}

// A first career try that is broken off still hands over what was sampled so far. Leaving any
// other race saves nothing here.
void GhostRecorder::OnExitButton() {
    if (isFirstCareerTry)
        FirstCareerRecroded();
}

void GhostRecorder::FirstCareerRecroded() {
    // Listeners get the text before the setting marks the first try as done.
    OnFirstCareerGhostDone.Raise(GetGhostData().Text());
    Settings::Set("FIRST_TRY_GHOST", 1);
    Settings::Save();
}

// Can run before the race is over, by way of the exit button. `lapTimes` then holds just the laps
// completed so far, perhaps none.
Json GhostRecorder::GetGhostData() const {
    const LapCheck::PlayerResult& result = Get<LapCheck>()->GetPlayerResult();
    const Transform& driveZone = *SceneReferences::Instance()->driveZone;
    GhostData ghost{.trackName = LevelManager::Instance()->GetCurrentLevel()->trackID,
                    .totalTime = result.totalTime,
                    .lapTimes = {},
                    .timestep = Time::FixedStep(),
                    .frameInterval = frameInterval,
                    .kartJson = User::Me()->UserData["KART"],
                    .characterJson = User::Me()->UserData["CHARACTER"],
                    .drivezonePos = driveZone.Position(),
                    .drivezoneScale = driveZone.LocalScale(),
                    .data = GetGhostDataSamples()};
    for (const LapCheck::LapDef& lap : result.completedLaps)
        ghost.lapTimes.push_back(lap.GetLapTime());
    return GhostDataProcessor::GetJSON(ghost);
}
