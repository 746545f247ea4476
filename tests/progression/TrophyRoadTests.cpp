#include "engine/assets/Assets.h"
#include "engine/device/Screen.h"
#include "engine/documents/Settings.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "progression/leagues/ArenaRewardHelper.h"
#include "progression/leagues/LeagueViewController.h"
#include "progression/leagues/ProfileAreaReward.h"
#include "progression/leagues/SeasonManager.h"
#include "support/Finger.h"
#include "support/MenuTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

using testing::HasSubstr;

class TrophyRoad : public MenuTest {
protected:
    void EnterRoad(int trophies, std::vector<std::string> claimed = {}) {
        EnterMenu([&](Account& player) {
            player.SkillRating = trophies;
            player.ClaimedChests = claimed;
        });
        ASSERT_EQ(Open("ARENA_VIEW"), "ARENA_VIEW");
    }

    static LeagueViewController& Road() { return *LeagueViewController::Instance; }
    static float ScreenX(std::string_view path) { return Finger::On(Shown(path)).x; }
    static bool IsInTheMiddle(std::string_view path) { return std::abs(ScreenX(path) - Screen::Size().x / 2) < 1; }

    static int CountShown(std::string_view name) {
        const std::vector<Ref<Transform>> all = Road().AllInChildren<Transform>();
        return int(std::ranges::count_if(all, [&](const Ref<Transform>& each) { return each->object->name == name; }));
    }
};

TEST_F(TrophyRoad, ShowsEveryStepAndTrackOnceAndThePlayerInTheMiddle) {
    EnterRoad(300);
    const SharedData& data = Shared::sharedData();
    EXPECT_EQ(Road().AllInChildren<ArenaRewardHelper>().size(), data.LeagueRewards.size());
    // The mirrored races have a sign, too.
    EXPECT_EQ(CountShown("Track"), std::ranges::count_if(data.Levels, &SharedLevel::MinRank) + 1);
    EXPECT_EQ(CountShown("Marker"), 1);
    EXPECT_TRUE(IsInTheMiddle("Marker"));
    EXPECT_TRUE(IsInTheMiddle("leagueChest1"));
    EXPECT_TRUE(Shown("timetrial/Claimed"));
}

TEST_F(TrophyRoad, ScrollsToARewardAndBackToThePlayer) {
    EnterRoad(300);
    Road().AlignToRank(3900);
    Road().AlignToRank(0);
    ASSERT_TRUE(RunUntil([] { return IsInTheMiddle("roadChest3900"); }));
    Frames(10);
    const auto landscapeOf = [](int league) {
        return Shown("Grounds")->Child(league)->InChildren<Image>()->GetSprite();
    };
    EXPECT_EQ(landscapeOf(8), Assets::Load<Sprite>("Menu/Road/Master.png"));
    EXPECT_FALSE(landscapeOf(0));
    EXPECT_FALSE(Shown("ToTheRight"));
    Tap(Shown("ToTheLeft"));
    ASSERT_TRUE(RunUntil([] { return IsInTheMiddle("Marker"); }));
    EXPECT_FALSE(Shown("ToTheLeft"));
}

TEST_F(TrophyRoad, OnlyTheKartsNearTheScreenAreThereAndANewRecordLeavesThemStanding) {
    EnterRoad(290);
    ASSERT_TRUE(RunUntil([] { return bool(Shown("leagueChest1")->InChildren<KartDef>()); }));
    const Ref<KartDef> kart = Shown("leagueChest1")->InChildren<KartDef>();
    EXPECT_EQ(kart->kartID, Shared::GetChestDef("leagueChest1")->TryFindDropOfType("car")->carName);
    EXPECT_EQ(Road().AllInChildren<KartDef>().size(), 1u);

    ChangePlayer([](Account& player) { player.SkillRating = 310; });
    Refresh();
    EXPECT_TRUE(Shown("leagueChest1/Claim"));
    EXPECT_TRUE(kart);
    Road().AlignToRank(3900);
    EXPECT_TRUE(RunUntil([] { return IsInTheMiddle("roadChest3900"); }));
    EXPECT_TRUE(RunUntil([] { return Road().AllInChildren<KartDef>().empty(); }));
}

TEST_F(TrophyRoad, HomesMarkerLeadsToItsRewardAlsoWhileTheMenuIsStillChanging) {
    EnterMenu([](Account& player) {
        player.SkillRating = 110;
        player.ClaimedChests = {"leagueChest0"};
    });
    Open("SINGLE_RACE");
    bool isHome = false;
    const Listener listener = MenuStateController::OnMenuStateChanged.Add([&](const std::string&) { isHome = true; });
    MenuStateController::OpenMenu("HOME");
    EXPECT_TRUE(RunUntil([&] { return isHome; }));
    MenuStateController::OnMenuStateChanged.Remove(listener);
    ASSERT_TRUE(MenuStateController::Instance()->IsChanging());
    MenuStateController::Instance()->InChildren<ProfileAreaReward>()->GoToReward();
    ASSERT_EQ(Settle(), "ARENA_VIEW");
    EXPECT_TRUE(RunUntil([] { return IsInTheMiddle("roadChest150"); }));
}

TEST_F(TrophyRoad, OnlyAReachedRewardIsClaimedAndOnlyOnce) {
    EnterRoad(220, {"roadChest150"});
    const int coins = User::Me()->GetBalance("coins");
    for (const auto& [card, hint] :
         {std::pair{"roadChest150/Card", "already"}, {"roadChest250/Card", "250 trophies"}}) {
        EXPECT_EQ(Tap(Shown(card)), "ARENA_VIEW");
        EXPECT_THAT(Shown("ToolTips")->AllInChildren<Text>().back()->GetText(), HasSubstr(hint));
    }
    EXPECT_EQ(StoredPlayer().Balance("coins"), coins);

    EXPECT_EQ(Tap(Shown("roadChest200/Card")), "CHEST_OPEN");
    EXPECT_THAT(StoredPlayer().ClaimedChests, testing::ElementsAre("roadChest150", "roadChest200"));
    Open("ARENA_VIEW");
    EXPECT_TRUE(Shown("roadChest200/Claimed"));
    EXPECT_FALSE(Shown("roadChest200/Claim"));
}

TEST_F(TrophyRoad, AKartIsRevealedAndTheRoadIsFoundAsItWasLeft) {
    EnterRoad(1200);
    Road().AlignToRank(300);
    ASSERT_TRUE(RunUntil([] { return IsInTheMiddle("leagueChest1"); }));
    ASSERT_EQ(Tap(Shown("leagueChest1/Card")), "CHEST_OPEN");
    ASSERT_TRUE(RunUntil([] {
        if (const Ref<SceneObject> next = Shown("NextCard"))
            Finger().Tap(next);
        return bool(Shown("ToGarage"));
    }));
    Frames(50);
    EXPECT_EQ(Tap(Shown("Claim")), "KART_UNLOCKED");
    Frames(50);
    EXPECT_EQ(Tap(Shown("Continue")), "ARENA_VIEW");
    EXPECT_TRUE(IsInTheMiddle("leagueChest1"));
    EXPECT_EQ(User::Me()->GetCars().size(), 2u);
}

TEST_F(TrophyRoad, ItsLessonHoldsTheFirstKartInView) {
    EnterMenu([](Account& player) { player.SkillRating = 290; });
    Settings::Set("tutorial_trophy_road_shown", 0);
    Open("SINGLE_RACE");
    Open("HOME");
    ASSERT_TRUE(RunUntil([] { return MenuTutorialController::IsRunning("TROPHY_ROAD"); }));
    Frames(50);
    ASSERT_EQ(Tap(Shown("Road")), "ARENA_VIEW");
    Frames(50);
    Finger().Press(Screen::Size() * 0.75f).MoveBy({-300, 0}).MoveBy({-300, 0}).Lift();
    EXPECT_TRUE(IsInTheMiddle("leagueChest0"));
    EXPECT_EQ(Tap(Shown("leagueChest0/Card")), "CHEST_OPEN");
    EXPECT_TRUE(RunUntil([] { return !MenuTutorialController::IsRunning("TROPHY_ROAD"); }));
}

TEST_F(TrophyRoad, BearsALastLeagueWithoutLengthAndRewardsAtItsEdges) {
    EnterMenu([](Account& player) { player.SkillRating = 9000; });
    Shared::sharedData().LeagueRewards = {{.ItemID = "roadChest150", .TrophyCount = 0},
                                          {.ItemID = "roadChest200", .TrophyCount = 101},
                                          {.ItemID = "roadChest250", .TrophyCount = 4500}};
    Open("ARENA_VIEW");
    EXPECT_EQ(Road().AllInChildren<ArenaRewardHelper>().size(), 3u);
    EXPECT_GT(ScreenX("Marker"), 0);
    EXPECT_LT(ScreenX("Marker"), Screen::Size().x);
}

TEST_F(TrophyRoad, HomeCelebratesEachNewLeagueAndTrackOnce) {
    EnterMenu([](Account& player) { player.SkillRating = 190; });
    const auto comeHomeWith = [&](int trophies) {
        Open("SINGLE_RACE");
        ChangePlayer([&](Account& player) { player.SkillRating = trophies; });
        Refresh();
        Open("HOME");
        RunUntil([] { return MenuStateController::Instance()->CurrentMenuState() != "MULTIPLAYER"; }, 5);
        return Settle();
    };
    ASSERT_EQ(comeHomeWith(210), "TRACK_UNLOCKED");
    EXPECT_EQ(comeHomeWith(190), "MULTIPLAYER");
    EXPECT_EQ(comeHomeWith(210), "MULTIPLAYER");

    ASSERT_EQ(comeHomeWith(310), "LEAGUE_UP");
    EXPECT_EQ(Tap(Shown("Ok")), "MULTIPLAYER");

    ASSERT_EQ(comeHomeWith(610), "LEAGUE_UP");
    EXPECT_EQ(TextOf("LeagueUp/League"), "Silver I");
    EXPECT_EQ(Tap(Shown("ToNewTrack")), "TRACK_UNLOCKED");
    EXPECT_EQ(Tap(Shown("Ok")), "MULTIPLAYER");
}

using SeasonClock = MenuTest;

TEST_F(SeasonClock, CountsDownInDaysAndThenInHours) {
    LogIn();
    const SeasonManager& seasons = *SeasonManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return seasons.HasSeason(); }));
    const DateTime start =
        *DateTime::Parse(Ask("/user/season/previous/")->ResponseJsonObject()->Get<std::string>("Ended"));
    Shared::sharedData().Seasons.SeasonInterval = 14;
    Shared::sharedData().Quests.ZestPassQuestIntervalDays = 7;

    struct Case {
        double hoursIn;
        const char* timeLeft;
        int daysToNewQuests;
        bool endsSoon;
    };
    for (const Case each : {Case{2, "Ends in 13d", 7, false}, Case{6 * 24 + 2, "Ends in 7d", 1, false},
                            Case{10 * 24 + 2, "Ends in 3d", 4, true}, Case{13 * 24 + 0.01, "Ends in 23h 59m", 1, true},
                            Case{15 * 24, "Ends in 0h 0m", 6, true}}) {
        Time::SetUtcNow(start.AddSeconds(each.hoursIn * 3600));
        EXPECT_EQ(seasons.GetLocalizedTimeLeft({}, true), each.timeLeft);
        EXPECT_EQ(seasons.TimeUntilNextZestPassQuests().TotalDays(), each.daysToNewQuests) << each.timeLeft;
        EXPECT_EQ(seasons.IsEqualOrLessThanFiveDaysUntilSeasonChange(), each.endsSoon) << each.timeLeft;
    }
}

TEST_F(SeasonClock, TheTrophiesBeforeAResetAreLearned) {
    LogIn([](Account& player) { player.SkillRating = 4000; });
    const SeasonManager& seasons = *SeasonManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return seasons.HasSeason(); }));
    PassTime(Shared::sharedData().Seasons.SeasonInterval * 86'400);
    Backend::Instance()->Login();
    ASSERT_TRUE(RunUntil([&] { return seasons.LastResetTrophies() > 0 && seasons.GetSeasonNumber() == 2; }));
    EXPECT_EQ(seasons.LastResetTrophies(), 4000);
    EXPECT_EQ(seasons.LastResetSeason(), 2);
}

} // namespace
