#include "startup/StartupLoadingController.h"

#include "engine/documents/Settings.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceRequest.h"

namespace {

constexpr std::string_view sessionCountKey = "SESSION_COUNT";

} // namespace

void StartupLoadingController::OnStart() {
    const int earlierSessions = Settings::Int(sessionCountKey);
    Settings::Set(sessionCountKey, earlierSessions + 1);
    if (earlierSessions > 0 || !StartRace({.trackID = "City_Speedway"}))
        LevelManager::Instance()->LoadTransition(std::string(LevelManager::MainMenuScene));
}
