#include "race/ghosts/CareerGhostRecorderHelper.h"

#include "engine/describe/Description.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"

void CareerGhostRecorderHelper::Describe(Description<CareerGhostRecorderHelper>& d) {
    d.Field("lapCount", &CareerGhostRecorderHelper::lapCount);
    d.Method("StartRecording", &CareerGhostRecorderHelper::StartRecording);
}

void CareerGhostRecorderHelper::StartRecording() {
    if (const Ref<TrackDef> track = LevelManager::Instance()->GetCurrentLevel())
        Start(Record(track->trackID));
}

Routine CareerGhostRecorderHelper::Record(std::string trackID) {
    const Ref<LevelManager> levels = LevelManager::Instance();
    levels->LoadMenu();
    while (levels->IsLoading())
        co_await NextFrame();
    levels->Load(trackID, GameType::TIME_TRIAL);
    while (levels->IsLoading())
        co_await NextFrame();
    RaceController::Instance()->LapCount = lapCount;
    Recording = true;
}

void CareerGhostRecorderHelper::EndRecording(std::string ghost) {
    recordedGhost = std::move(ghost);
    Recording = false;
}
