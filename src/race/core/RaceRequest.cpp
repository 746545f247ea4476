#include "race/core/RaceRequest.h"

#include "engine/describe/Enums.h"
#include "progression/career/CareerDefs.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/menus/SinglePlayerMenuController.h"

namespace {

/// Why a race of this kind can't begin; empty if it can.
std::string FindObstacle(const RaceRequest& request) {
    if (request.type == GameType::MULTIPLAYER)
        return "it needs a room on a server";
    if (IsCareerLevel(request.type) && !GameManager::careerLevel)
        return "no career level is chosen";
    if (request.type == GameType::GHOST && !GameManager::timeTrialData && !GameManager::firstTimeGhostWatchTest)
        return "no ghost is chosen";
    if (request.laps && (*request.laps < 1 || *request.laps > RaceRequest::mostLaps))
        return fmt::format("it can have 1 to {} laps", RaceRequest::mostLaps);
    if (request.bots && (*request.bots < 0 || *request.bots > RaceRequest::mostBots))
        return fmt::format("it can have 0 to {} bots", RaceRequest::mostBots);
    return {};
}

} // namespace

bool StartRace(const RaceRequest& request) {
    if (const std::string obstacle = FindObstacle(request); !obstacle.empty()) {
        Log::Error(fmt::format("Cannot start a race of type {}: {}", EnumName(request.type), obstacle));
        return false;
    }
    const SinglePlayerSettings last = SinglePlayerMenuController::settings.value_or(SinglePlayerSettings{});
    SinglePlayerMenuController::settings = {request.laps.value_or(last.lapCount), request.bots.value_or(last.botCount),
                                            last.difficulty, last.itemDrops};
    LevelManager& levels = *LevelManager::Instance();
    if (!request.trackID)
        return levels.LoadSelected(request.type);
    levels.SelectLevel(*request.trackID);
    return levels.Load(*request.trackID, request.type);
}

bool StartCareerLevel(int levelID) {
    LevelManager& levels = *LevelManager::Instance();
    if (!levels.SelectCareerLevel(levelID)) {
        Log::Error(fmt::format("The career has no level {}", levelID));
        return false;
    }
    const Ref<CareerLevelDef> level = GameManager::careerLevel;
    if (const std::string obstacle = FindObstacle({.type = level->gameType}); !obstacle.empty()) {
        Log::Error(fmt::format("Cannot start the career's level {}: {}", levelID, obstacle));
        return false;
    }
    return levels.Load(level->trackID, level->gameType);
}
