#include "core/widgets/AnimatedButton.h"
#include "economy/chests/ChestManager.h"
#include "engine/documents/Texts.h"
#include "localserver/store/ServerWorld.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/pass/ZestPassReward.h"
#include "support/Display.h"
#include "support/HubTest.h"
#include "support/LossyLine.h"

namespace {

using testing::ElementsAre;

constexpr double day = 86'400;
constexpr const char* passScreen = "ZEST_PASS";

class SeasonPass : public HubTest {
protected:
    /// With the tokens that open so many tiers.
    void Begin(int tiers, const PlayerChange& shape = [](Account&) {}) {
        server->Run([&](ServerWorld& world) { pass = world.PassOf(1); });
        EnterMenu([&](Account& player) {
            player.Balance("zestPassToken") = TokensFor(tiers);
            shape(player);
        });
    }

    int TokensFor(int tiers) const { return pass.Rewards.at(tiers - 1).TokensRequired; }
    /// What a bar shows on the way to the tier behind so many.
    std::string ProgressTo(int tiers, int tokens) const {
        return fmt::format("{}/{}", tokens - TokensFor(tiers), TokensFor(tiers + 1) - TokensFor(tiers));
    }

    /// On the home screen's button.
    static bool AwaitMark(bool isShown) {
        return RunUntil([=] { return bool(Shown("Goals/Pass/Unclaimed")) == isShown; });
    }

    static std::vector<Ref<ZestPassBaseReward>> Claimable() {
        std::vector<Ref<ZestPassBaseReward>> rewards;
        for (const auto& each : MenuStateController::Instance()->AllInChildren<ZestPassBaseReward>(Inactive::Include))
            if (each->CanClaim())
                rewards.push_back(each);
        return rewards;
    }

    SharedZestPassSeason pass;
};

TEST_F(SeasonPass, EveryReachedTierIsClaimedByPressesAndThenHomesMarkIsGone) {
    Begin(3, [](Account& player) { player.ZestPassActive = true; });
    EXPECT_TRUE(AwaitMark(true));
    EXPECT_EQ(Tap(Shown("Goals/Pass")), passScreen);
    EXPECT_EQ(TextOf("Season/Name"), "City Lights");
    EXPECT_EQ(Claimable().size(), 6);
    EXPECT_EQ("0/" + TextOf("Badge/Tokens"), ProgressTo(3, TokensFor(3))) << "the next tier, as the bar counts it";
    while (!Claimable().empty()) {
        const std::size_t left = Claimable().size();
        Tap(Claimable().front()->object);
        Collect(passScreen);
        ASSERT_TRUE(RunUntil([&] { return Claimable().size() == left - 1; }));
    }
    EXPECT_THAT(StoredPlayer().hidden.passClaims, ElementsAre(3, 3, 3));
    Open("MULTIPLAYER");
    EXPECT_TRUE(AwaitMark(false));
}

TEST_F(SeasonPass, AnArrowLeadsToARewardOutOfSightAndAPressTellsWhyAChestIsShut) {
    Begin(16, [](Account& player) {
        player.hidden.passClaims.assign(30, 1);
        player.hidden.passClaims[0] = 0;
    });
    Open(passScreen);
    ASSERT_TRUE(Shown("ToTheLeft"));
    Tap(Shown("ToTheLeft"));
    ASSERT_TRUE(RunUntil([] { return !Shown("ToTheLeft"); }));
    Frames(50);
    Tap(Shown("Tier/Premium"));
    EXPECT_EQ(TextOf("ToolTip"), Texts::Of("ZEST_PASS_UNLOCK_TOOLTIP"));
}

TEST_F(SeasonPass, ItsChestsTellWhatTheyHoldInTheLanguageThatWasChosenSince) {
    Begin(1);
    Open(passScreen);
    Open("MULTIPLAYER");
    Texts::SetLanguage("ru");
    Open(passScreen);
    Tap(Shown("Tier/Premium/Info"));
    EXPECT_EQ(TextOf("ToolTip"), ChestManager::Instance()->GetInfoText(pass.Rewards[0].PremiumRewardChest));
}

TEST_F(SeasonPass, TheBonusChestTakesTheTokensBeyondTheLastTierAndComesAgain) {
    int tokens = 0;
    Begin(1, [&](Account& player) {
        tokens = player.Balance("zestPassToken") = 2 * pass.MaxTokens - pass.Rewards.back().TokensRequired;
        player.hidden.passClaims.assign(pass.Rewards.size(), 1);
    });
    EXPECT_TRUE(AwaitMark(true));
    Open(passScreen);
    while (tokens >= pass.MaxTokens) {
        tokens -= pass.MaxTokens - pass.Rewards.back().TokensRequired;
        ASSERT_TRUE(Shown("Bonus/Claim"));
        Tap(Shown("Bonus/Claim"));
        Collect(passScreen);
        EXPECT_EQ(StoredPlayer().Balance("zestPassToken"), tokens);
    }
    EXPECT_FALSE(Shown("Bonus/Claim"));
    Open("MULTIPLAYER");
    EXPECT_TRUE(AwaitMark(false));
}

TEST_F(SeasonPass, AChallengePaysItsTokensOnceAndOnlyWhileTheAllowanceLasts) {
    Begin(1, [](Account& player) { player.hidden.passClaims = {1}; });
    const auto finish = [](Account& player) {
        for (QuestData::QuestSlot& quest : player.QuestData.Quests.at(1))
            quest.Progress = quest.ZestPassExclusive ? 0 : quest.TargetProgress;
        player.Balance("zestPassFreeToken") = 0;
    };
    ChangePlayer(finish);
    Refresh();
    Open(passScreen);
    Tap(Shown("ChallengesTab"));
    Tap(Shown("Challenge/Claim"));
    EXPECT_TRUE(Shown("ToolTip"));
    EXPECT_EQ(StoredPlayer().Balance("zestPassToken"), 0);
    PassTime(3 * 3600);
    Tap(Shown("Challenge/Claim"));
    EXPECT_TRUE(RunUntil([] { return User::Me()->GetBalance("zestPassFreeToken") > 0; })) << "though the time is over";

    ChangePlayer([](Account& player) { player.Balance("zestPassFreeToken") = 5; });
    Refresh();
    Tap(Shown("Challenge/Claim"));
    ASSERT_EQ(OpenPopupName(), "ConfirmationPopup");
    PressInPopup("Cancel");
    EXPECT_EQ(StoredPlayer().Balance("zestPassToken"), 0);

    ChangePlayer([](Account& player) { player.Balance("zestPassFreeToken") = 300; });
    Refresh();
    const int before = static_cast<int>(Shown("Challenges")->AllInChildren<AnimatedButton>().size());
    LossyLine line;
    line.doubles = true;
    Tap(Shown("Challenge/Claim"));
    ASSERT_TRUE(RunUntil([] { return OpenPopupName().empty(); }));
    const int tokens = StoredPlayer().Balance("zestPassToken");
    EXPECT_GT(tokens, 0);
    EXPECT_EQ(Shown("Challenges")->AllInChildren<AnimatedButton>().size(), before - 1);
    // They fly to the bar one by one.
    EXPECT_EQ(TextOf("Tier/Bar"), ProgressTo(1, 0));
    EXPECT_TRUE(RunUntil([&] { return TextOf("Tier/Bar") == ProgressTo(1, tokens); }));
}

TEST_F(SeasonPass, TheLastChallengeLeadsToTheRewardThatItHasReached) {
    Begin(2, [](Account& player) {
        --player.Balance("zestPassToken");
        player.hidden.passClaims = {1};
    });
    ChangePlayer([](Account& player) {
        QuestData::QuestSlot& quest = player.QuestData.Quests.at(1).at(0);
        quest.Progress = quest.TargetProgress;
        quest.ZestPassExclusive = false;
    });
    Refresh();
    Open(passScreen);
    ASSERT_TRUE(Shown("Challenge/Claim"));
    Tap(Shown("Challenge/Claim"));
    EXPECT_TRUE(RunUntil([] { return Shown("Rewards/Track") && Claimable().size() == 1; }));
}

TEST_F(SeasonPass, TokensOfARaceFlyToTheHomeScreensButton) {
    Begin(1, [](Account& player) { player.hidden.passClaims = {1}; });
    EXPECT_TRUE(AwaitMark(false));
    const int won = TokensFor(2) + 5;
    ChangePlayer([&](Account& player) { player.Balance("zestPassToken") += won; });
    Refresh();
    // As the chest of a quest does.
    Open("SINGLE_RACE");
    Open("MULTIPLAYER");
    EXPECT_EQ(TextOf("Goals/Pass/Tokens"), ProgressTo(1, 0));
    EXPECT_TRUE(RunUntil([&] { return TextOf("Goals/Pass/Tokens") == ProgressTo(2, won); }));
    EXPECT_TRUE(AwaitMark(true));
}

TEST_F(SeasonPass, TokensOfARaceLandBeforeANewLeagueIsShown) {
    Begin(1, [](Account& player) { player.SkillRating = 590; });
    Open("SINGLE_RACE");
    ChangePlayer([](Account& player) {
        player.SkillRating = 615;
        player.Balance("zestPassToken") += 12;
    });
    Refresh();
    Open("MULTIPLAYER");
    EXPECT_TRUE(RunUntil(
        [&] { return Shown("Goals/Pass") && TextOf("Goals/Pass/Tokens") == ProgressTo(1, TokensFor(1) + 12); }));
    EXPECT_TRUE(AwaitScreen("LEAGUE_UP"));
}

TEST_F(SeasonPass, TokensThatComeAfterTheScreenWasLeftFlyInAtHome) {
    Begin(1, [](Account& player) { player.hidden.passClaims = {1}; });
    ChangePlayer([](Account& player) {
        QuestData::QuestSlot& quest = player.QuestData.Quests.at(1).at(0);
        quest.Progress = quest.TargetProgress;
        quest.ZestPassExclusive = false;
    });
    Refresh();
    Open(passScreen);
    StopServer();
    Tap(Shown("Challenge/Claim"));
    Display::Press(Key::Escape);
    EXPECT_EQ(Open("MULTIPLAYER"), "MULTIPLAYER");
    StartServer();
    ASSERT_TRUE(RunUntilReally([] { return User::Me()->GetBalance("zestPassToken") > 0; }));
    const std::string reached = ProgressTo(1, User::Me()->GetBalance("zestPassToken"));
    EXPECT_TRUE(RunUntil([&] { return TextOf("Goals/Pass/Tokens") == reached; }));
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("No connection")));
}

TEST_F(SeasonPass, TheNextSeasonBringsItsOwnAndNamesWhatWasLeftBehind) {
    Begin(3);
    PassTime(Shared::sharedData().Seasons.SeasonInterval * day);
    Backend::Instance()->Login();
    ASSERT_TRUE(RunUntil([] { return ZestPassManager::Instance()->CurrentZestPass()->Season == 2; }));
    EXPECT_EQ(TextOf("Goals/Pass/Tokens"), ProgressTo(1, 0));
    Open("SINGLE_RACE");
    Open("MULTIPLAYER");
    // The season's end comes first.
    if (MenuStateController::Instance()->CurrentMenuState() == "SEASON_END") {
        Open("SINGLE_RACE");
        Open("MULTIPLAYER");
    }
    EXPECT_EQ(OpenPopupName(), "LoginRewardPopup");
    EXPECT_EQ(TextOf("LoginRewardPopup/Heading"), Texts::Of("LOGIN_REWARD_SEASON_PASS"));
    PressInPopup("Ok");
    Open(passScreen);
    EXPECT_EQ(TextOf("Season/Name"), "Canyon Gold");
}

TEST_F(SeasonPass, APassThatEndsWhileItShowsLeavesNothingToPressUntilTheNextBegins) {
    Begin(1);
    Open(passScreen);
    const auto passes = std::exchange(Shared::sharedData().ZestPassData.Passes, {});
    Refresh();
    EXPECT_TRUE(RunUntil([] { return MenuStateController::Instance()->CurrentMenuState() == "MULTIPLAYER"; }));
    EXPECT_FALSE(Shown("Goals/Pass"));
    Shared::sharedData().ZestPassData.Passes = passes;
    Refresh();
    EXPECT_TRUE(Shown("Goals/Pass"));
}

} // namespace
