#include "backend/player/PlayerStatsManager.h"
#include "backend/player/TimeManager.h"
#include "net/game/GameHelper.h"
#include "race/core/LevelManager.h"
#include "race/results/ResultsController.h"
#include "race/ui/UIController.h"
#include "support/LossyLine.h"
#include "support/OnlineRaceTest.h"
#include "support/TestRace.h"

#include <algorithm>

namespace {

class LeagueProgress : public OnlineRaceTest {
protected:
    static const RaceResult& OwnResult() {
        return *std::ranges::find(ResultsController::SortedResults, GameHelper::Instance()->GetPlayer(),
                                  &RaceResult::Player);
    }
};

TEST_F(LeagueProgress, ARaceMovesQuestsAndStatisticsByWhatItHasBrought) {
    GoOnline(Players::One);
    ChangePlayer([](Account& player) {
        QuestData::QuestSlot& quest = player.QuestData.Quests.at(0).at(0);
        quest = {};
        quest.QuestId = "EARN_X_TROPHIES";
        quest.TargetProgress = 1000;
        player.UserData.Set("PlayerStats", Json::Object({{"MatchmakingWins", 3}}));
    });
    Refresh();
    EnterPeacefulRace();
    Await([] { return TestRace::State() == RaceState::FINISHED; }, 120);
    const int won = OwnResult().DeltaSkillRating, isFirst = OwnResult().Placement == 1;
    ASSERT_GT(won, 0);

    UIController::Instance()->OnContinueButton();
    Await([] { return LevelManager::Instance()->IsResults() && Backend::HasLoggedIn(); });
    Scenes::FindFirst<ResultsController>()->OnContinueButton();
    Await([] { return LevelManager::Instance()->IsMainMenu(); });
    Await([&] { return StoredPlayer().QuestData.Quests[0][0].Progress > 0; });
    Await([&] { return StoredPlayer().UserData["PlayerStats"].Has("TimePlayed"); });
    Step(100);

    const Account stored = StoredPlayer();
    EXPECT_EQ(stored.QuestData.Quests[0][0].Progress, won);
    const Json& stats = stored.UserData["PlayerStats"];
    EXPECT_EQ(stats.Get<int>("MatchmakingWins"), 3 + isFirst);
    EXPECT_EQ(stats.Get<int>("CurrentWinStreak"), isFirst);
    EXPECT_EQ(stats.Get<int>("HighestTrophies"), stored.SkillRating);
    EXPECT_GT(stats.Get<double>("TimePlayed"), 10);
    EXPECT_GT(TimeManager::Instance()->GetTotalTimePlayedSeconds(), 10);
    EXPECT_EQ(PlayerStatsManager::GetStats(*User::Me()).at(0).second, std::to_string(3 + isFirst));
}

TEST_F(LeagueProgress, AServerThatWasAwayAtTheRacesEndHoldsNobodyAtTheResults) {
    GoOnline(Players::One);
    EnterPeacefulRace();
    LossyLine line;
    line.requestsToLose = 1000;
    Await([] { return TestRace::State() == RaceState::FINISHED; }, 120);
    UIController::Instance()->OnContinueButton();
    Await([] { return LevelManager::Instance()->IsResults() && !Backend::Instance()->IsLoggingIn; });
    ASSERT_FALSE(Backend::HasLoggedIn());
    Scenes::FindFirst<ResultsController>()->OnContinueButton();
    Step(100);
    line.requestsToLose = 0;
    Await([] { return LevelManager::Instance()->IsMainMenu(); });
    TakeErrors();
}

TEST_F(LeagueProgress, AServerThatRestartsRightAfterTheResultsCostsNobodyThePodium) {
    GoOnline(Players::One);
    const int trophies = User::Me()->SkillRating;
    EnterPeacefulRace();
    Await([] { return TestRace::State() == RaceState::FINISHED; }, 120);
    StopServer();
    Step(100);
    ASSERT_TRUE(LevelManager::Instance()->IsLevel());
    UIController::Instance()->OnContinueButton();
    Await([] { return LevelManager::Instance()->IsResults(); });
    Scenes::FindFirst<ResultsController>()->OnContinueButton();
    StartServer();
    Await([] { return LevelManager::Instance()->IsMainMenu(); });
    EXPECT_GT(User::Me()->SkillRating, trophies);
    TakeErrors();
}

TEST_F(LeagueProgress, WhatOthersClaimIsShownWithinReason) {
    GoOnline(Players::One);
    User rival;
    rival.Id = User::Me()->Id + 1;
    EXPECT_TRUE(PlayerStatsManager::GetStats(rival).empty());
    rival.UserData.Set("PlayerStats", Json::Object({{"MatchmakingWins", "many"}, {"CareerProgress", 1'000'000}}));
    const std::vector<PlayerStatsManager::Row> rows = PlayerStatsManager::GetStats(rival);
    ASSERT_EQ(rows.size(), 5);
    EXPECT_EQ(rows[0].second, "0");
    EXPECT_EQ(rows[2].second, "100%");
}

} // namespace
