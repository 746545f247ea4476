#include "backend/player/PlayerStatsManager.h"

#include "backend/client/Backend.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/documents/Texts.h"
#include "engine/math/Scalars.h"
#include "engine/time/Time.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "net/game/GameHelper.h"
#include "net/game/PeerData.h"
#include "net/room/Player.h"
#include "net/transport/NetUtils.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/goals/RaceGoalManager.h"
#include "race/results/ResultsController.h"

#include <algorithm>

namespace {

constexpr const char* statsKey = "PlayerStats";

bool IsLeagueRace() {
    return GameManager::IsOnline() && !CustomRaceHelper::IsCustomRace;
}

void Raise(Json& stats, const char* name, int value) {
    stats.Set(name, std::max(stats.Get(name, 0), value));
}

int PercentageOf(int medals) {
    const int onOffer = LevelManager::Instance()->GetTotalMedals();
    return onOffer == 0 ? 0 : RoundToInt(100.0 * medals / onOffer);
}

/// Others write their own statistics, so these may claim more than there is.
int CareerMedalsOf(const User& user, int claimed) {
    if (user.IsPlayer())
        return std::min(claimed, RaceGoalManager::Instance()->GetTotalMedalsCollected());
    return std::clamp(claimed, 0, LevelManager::Instance()->GetTotalMedals());
}

} // namespace

std::vector<PlayerStatsManager::Row> PlayerStatsManager::GetStats(const User& user) {
    if (user.UserData.Size() == 0)
        return {};
    const Json& stats = user.UserData[statsKey];
    const int medals = CareerMedalsOf(user, IntOr(stats, "CareerProgress", 0));
    const auto seconds = static_cast<float>(NumberOr(stats, "TimePlayed", 0));
    return {{Texts::Of("PROFILE_STAT_MATCHMAKING_WINS"), std::to_string(IntOr(stats, "MatchmakingWins", 0))},
            {Texts::Of("PROFILE_STAT_WIN_STREAK"), std::to_string(IntOr(stats, "LongestWinStreak", 0))},
            {Texts::Of("PROFILE_STAT_COMPLETION_PERCENTAGE"), fmt::format("{}%", PercentageOf(medals))},
            {Texts::Of("PROFILE_STAT_CHALLENGE_MEDALS"), std::to_string(medals)},
            {Texts::Of("PROFILE_STAT_TIME_PLAYED"), NetUtils::HumanTimeVerbose(seconds)}};
}

void PlayerStatsManager::OnAwake() {
    RaceController::OnRaceStart.Add(this, &PlayerStatsManager::RaceStart);
    RaceController::OnRaceEnd.Add(this, &PlayerStatsManager::RaceFinished);
    Backend::OnBackendUpdate.Add(this, &PlayerStatsManager::OnEconomyUpdate);
    LevelManager::OnLevelLoaded.Add(this, &PlayerStatsManager::OnLevelWasLoaded);
}

void PlayerStatsManager::Reset() {
    matchmakingWins = longestWinStreak = currentWinStreak = 0;
    timePlayed = 0;
    statsChanged = false;
    unsavedStats.reset();
}

void PlayerStatsManager::RaceStart() {
    raceStartTime = Time::RealNow();
}

void PlayerStatsManager::RaceFinished() {
    statsChanged = true;
    timePlayed += Time::RealNow() - raceStartTime;
    const std::vector<RaceResult>& results = ResultsController::SortedResults;
    if (!IsLeagueRace() || results.empty())
        return;
    if (results.front().Player->IsMe) {
        ++matchmakingWins;
        longestWinStreak = std::max(longestWinStreak, ++currentWinStreak);
    } else {
        currentWinStreak = 0;
    }
}

/// Whoever leaves a league race gives up the streak.
void PlayerStatsManager::OnLevelWasLoaded() {
    const bool wasInLeagueRace = isInLeagueRace;
    // Not only in the menu: whoever has left a race among friends is in no room of theirs any more by then.
    isInLeagueRace = LevelManager::Instance()->IsLevel() && IsLeagueRace();
    if (wasInLeagueRace && !isInLeagueRace && !GameHelper::Instance()->FinishedLastMatchmakingRace)
        statsChanged |= std::exchange(currentWinStreak, 0) > 0;
}

void PlayerStatsManager::OnEconomyUpdate() {
    const User& me = *User::Me();
    if (me.UserGuid != userGuid) {
        Reset();
        userGuid = me.UserGuid;
        currentWinStreak = me.UserData[statsKey].Get("CurrentWinStreak", 0);
    } else if (statsChanged || (unsavedStats && !Backend::Instance()->IsSaving())) {
        SetToUserData();
    }
}

void PlayerStatsManager::SetToUserData() {
    const std::shared_ptr<User> me = User::Me();
    Json stats = unsavedStats ? *unsavedStats : me->UserData[statsKey];
    if (!stats.IsObject())
        stats = Json::Object({{"MatchmakingWins", 0},
                              {"HighestTrophies", 0},
                              {"LongestWinStreak", 0},
                              {"CurrentWinStreak", 0},
                              {"TimePlayed", 0.0},
                              {"CareerProgress", 0}});
    stats.Set("MatchmakingWins", stats.Get("MatchmakingWins", 0) + std::exchange(matchmakingWins, 0));
    // By now the race has brought its trophies and medals.
    Raise(stats, "HighestTrophies", me->SkillRating);
    Raise(stats, "LongestWinStreak", longestWinStreak);
    stats.Set("CurrentWinStreak", currentWinStreak);
    stats.Set("TimePlayed", stats.Get("TimePlayed", 0.0) + std::exchange(timePlayed, 0));
    Raise(stats, "CareerProgress", RaceGoalManager::Instance()->GetTotalMedalsCollected());

    statsChanged = false;
    unsavedStats = stats;
    me->ChangeUserData(statsKey, stats);
    PlayerDataHelper::SaveMyUserData([self = Ref(this), stats](bool isSaved) {
        if (self && isSaved && self->unsavedStats == stats)
            self->unsavedStats.reset();
    });
}
