#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/rewards/LoginRewardHelper.h"
#include "engine/interface/controls/Control.h"
#include "progression/leagues/SeasonManager.h"
#include "support/Display.h"
#include "support/HubTest.h"
#include "support/LossyLine.h"

namespace {

constexpr double day = 86'400;

class SeasonEnd : public HubTest {
protected:
    /// The season ends while the player is at home, and the next visit shows it, even to who would race on at once.
    void EndSeason(int trophies) {
        EnterMenu([=](Account& player) { player.SkillRating = trophies; });
        PassTime(Shared::sharedData().Seasons.SeasonInterval * day);
        Refresh();
        ASSERT_TRUE(RunUntil([] { return SeasonManager::Instance()->ShouldShowSeasonEndPopup(); }));
        Open("SINGLE_RACE");
        MenuStateController::OpenMenu("MULTIPLAYER");
        Frames(13);
        Display::Press(Key::Enter);
    }

    static void PressClaim() {
        ASSERT_TRUE(AwaitScreen("SEASON_END"));
        Display::Press(Key::Enter);
        ASSERT_TRUE(Shown("GoOn")) << "that was meant for home";
        Tap(Shown("GoOn"));
        ASSERT_TRUE(RunUntil([] { return Shown("Claim")->Get<Control>()->IsInteractable(); }));
        Frames(30);
        EXPECT_TRUE(Display::Shows(TextOf("Reward/League"))) << "the chest has gone";
        Tap(Shown("Claim"));
    }
};

TEST_F(SeasonEnd, ShowsWhatWasTakenAndPaysTheChestOnce) {
    EndSeason(4000);
    ASSERT_TRUE(AwaitScreen("SEASON_END"));
    EXPECT_EQ(TextOf("Heading"), "Season 1 is over");
    EXPECT_EQ(TextOf("Old/Trophies"), "4000");
    PressClaim();
    EXPECT_EQ(StoredPlayer().SkillRating, Shared::sharedData().Rank.SeasonResetRank);
    Collect();
    EXPECT_EQ(StoredPlayer().PendingSeasonChest, "");
    EXPECT_EQ(SeasonManager::Instance()->GetLocalizedSeasonName(), "Season 2");
    Open("SINGLE_RACE");
    EXPECT_EQ(Open("MULTIPLAYER"), "MULTIPLAYER");
}

TEST_F(SeasonEnd, OffersThePassOnlyAfterWhatHomeHasToSay) {
    EndSeason(1200);
    LoginRewardHelper::SetReceivedLoginReward(Shared::sharedData().LoginRewards.at(0).Id);
    PressClaim();
    Collect();
    EXPECT_TRUE(CurrencyAnimationController::Instance()->IsCounting());
    EXPECT_EQ(OpenPopupName(), "") << "the chest's coins are on their way";
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "LoginRewardPopup"; }));
    PressInPopup("LoginRewardPopup/Ok");
    EXPECT_TRUE(RunUntil([] { return OpenPopupName() == "ZestPassFullPopup"; }));
}

TEST_F(SeasonEnd, AChestThatDidNotComeIsOfferedAgain) {
    EndSeason(1200);
    LossyLine line;
    line.requestsToLose = 1 + Backend::maxResends;
    PressClaim();
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }));
    EXPECT_EQ(Settle(), "MULTIPLAYER");
    PressInPopup("Ok");
    TakeErrors();

    Open("SINGLE_RACE");
    Open("MULTIPLAYER");
    PressClaim();
    Collect();
    EXPECT_EQ(StoredPlayer().PendingSeasonChest, "");
}

} // namespace
