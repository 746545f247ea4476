#include "backend/player/CurrentSessionManager.h"

#include "matchmaking/custom/CustomRaceHelper.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"

void CurrentSessionManager::OnAwake() {
    RaceController::OnRaceEnd.Add(
        this, [this] { HasPlayedLeagueThisSession |= GameManager::IsOnline() && !CustomRaceHelper::IsCustomRace; });
}
