#include "backend/data/Currency.h"
#include "economy/offers/OfferController.h"
#include "economy/opening/ChestItemHelper.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "engine/assets/Assets.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "services/ads/AdButton.h"
#include "services/ads/AdManager.h"
#include "services/ads/VideoChest.h"
#include "services/platform/LocalAds.h"
#include "services/platform/Services.h"
#include "social/profile/ProfileItem.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/Goods.h"
#include "support/LossyLine.h"
#include "support/MenuTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"

namespace {

using testing::ElementsAre;

enum class Outage { Refused, Silent };

class Ads : public MenuTest {
protected:
    void LoseServer(Outage outage) { outage == Outage::Refused ? StopServer() : FreezeServer(); }
    void RegainServer(Outage outage) { outage == Outage::Refused ? StartServer() : WakeServer(); }

    void EnterMenuWith(LocalAds::Trial trial, const PlayerChange& shape = {}) {
        LogIn(shape);
        Services::ads = std::make_shared<LocalAds>(trial);
        ASSERT_TRUE(OpenScene("mainmenu"));
        Settle();
        PopupManager::Instance()->ClosePopup(true);
        button = SceneObject::Create(Assets::Load<SceneObject>("Ui/AdButton"), Shown("Offers"));
        button->Get<AdButton>()->SetAdWatchedAction([this] { ++rewards; });
        Frames(2);
    }

    static bool AwaitAd() {
        return RunUntil([] { return AdManager::Instance()->IsRewardedAdAvailable(); }, 15);
    }

    Ref<SceneObject> button;
    int rewards = 0;
};

/// Two races and ten minutes after the last break.
class CommercialBreaks : public Ads {
protected:
    void SetUp() override {
        ProfileItem::oldSkillRating.reset();
        ChangeGameData([](Json& data) { data.Find("AdSettings")->Set("UseRewardedInterstitials", true); });
    }

    void Race(int count = 2) {
        for (int i = 0; i < count; ++i) {
            AdManager::SetCanShowInterstitialAd(true);
            GameHelper::OnGameFinished.Raise();
        }
    }

    /// The popup that a visit brings, after a moment in which the screen may settle.
    std::string PopupAt(const std::string& menuState) {
        Open("GARAGE");
        Open(menuState);
        Frames(75);
        return OpenPopupName();
    }

    void EnterMenuAfterARest(const PlayerChange& shape = {}, LocalAds::Trial trial = {}) {
        EnterMenuWith(trial, [&](Account& player) {
            player.SkillRating = 200;
            if (shape)
                shape(player);
        });
        ASSERT_TRUE(RunUntil([] { return AdManager::Instance()->IsRewardedInterstitialAdAvailable(); }, 40) ||
                    AdManager::AreBreaksRemoved());
        PassTime(600);
    }
};

TEST_F(Ads, EarnOnlyWhenWatchedToTheirEnd) {
    std::vector<std::string> told;
    AdManager::OnRewardedAdEarnedReward.Add(this, [&](const AdReport& ad) { told.push_back(ad.placement); });
    AdManager::OnRewardedAdCompletionHandled.Add(this, [&](const std::string& reward) { told.push_back(reward); });
    EnterMenuWith({});
    for (const bool isPatient : {false, true}) {
        ASSERT_TRUE(AwaitAd());
        Finger().Tap(button);
        ASSERT_TRUE(TopLayer::IsOpen());
        // Neither the button below nor the menu's back key is within reach.
        Finger().Tap(button);
        Frames(100);
        if (!isPatient)
            Display::Press(Key::Escape);
        EXPECT_TRUE(RunUntil([] { return !TopLayer::IsOpen(); }, 5));
        EXPECT_EQ(rewards, int{isPatient});
        EXPECT_EQ(Open("GARAGE"), "GARAGE");
        EXPECT_EQ(Open("MULTIPLAYER"), "MULTIPLAYER");
    }
    EXPECT_THAT(told, ElementsAre("ad_button", "reroll"));
}

TEST_F(Ads, ThatAreMissingOrFailLeaveTheScreenUsable) {
    for (const LocalAds::Trial trial : {LocalAds::Trial{.failsToLoad = true}, LocalAds::Trial{.failsToShow = true}}) {
        EnterMenuWith(trial);
        EXPECT_EQ(AwaitAd(), trial.failsToShow);
        Finger().Tap(button);
        Frames(20);
        EXPECT_EQ(OpenPopupName(), "TextPopup");
        Display::Press(Key::Enter);
        Frames(20);
        EXPECT_EQ(OpenPopupName(), "");
        EXPECT_FALSE(TopLayer::IsOpen());
        EXPECT_FALSE(AdManager::Instance()->IsOpeningAd());
        EXPECT_EQ(Open("GARAGE"), "GARAGE");
    }
    EXPECT_EQ(rewards, 0);
}

TEST_F(Ads, HalveAChestsTimeAndOpenItWhenLittleIsLeft) {
    EnterMenuWith({}, [](Account& player) {
        player.Balance("chestHalveToken") = 2;
        player.Balance("extraChestToken") = 0;
        GiveChest(player, "raceChestSmall", ChestState::OPENING, 3500);
    });
    const auto secondsLeft = [] { return (User::Me()->Chests.at(0).GetDoneTime() - Time::UtcNow()).TotalSeconds(); };
    for (const bool isPatient : {false, true, true}) {
        ASSERT_TRUE(AwaitAd());
        if (OpenPopupName().empty())
            Finger().Tap(Shown("ChestSlot0"));
        Frames(20);
        Finger().Tap(Shown("Halve"));
        Frames(20);
        if (!isPatient)
            Display::Press(Key::Escape);
        ASSERT_TRUE(RunUntil([] { return !TopLayer::IsOpen(); }));
        Frames(20);
        if (!User::Me()->Chests.empty())
            EXPECT_NEAR(secondsLeft(), isPatient ? 1750 : 3500, 30);
    }
    EXPECT_TRUE(StoredPlayer().Chests.empty());
    EXPECT_EQ(StoredPlayer().Balance("chestHalveToken"), 0);
    EXPECT_EQ(Settle(), "CHEST_OPEN");
}

TEST_F(Ads, AddOneMoreChestsContentsToAChest) {
    EnterMenuWith({}, [](Account& player) {
        player.Balance("extraChestToken") = 1;
        GiveChest(player, "raceChestSmall", ChestState::OPENING);
    });
    ASSERT_TRUE(AwaitAd());
    Finger().Tap(Shown("ChestSlot0"));
    ASSERT_TRUE(RunUntil([] { return Settle() == "CHEST_OPEN"; }));
    ChestOpenMenuController& screen = *ChestOpenMenuController::Instance();
    screen.chestGiftChancePercentage = 100;
    while (!Shown("Claim")) {
        screen.ShowNextCard();
        Frames(5);
    }
    Frames(100);
    const auto cards = [] { return Shown("Band/Row")->AllInChildren<ChestItemHelper>().size(); };
    const std::size_t before = cards();
    const int coins = User::Me()->GetBalance("coins");
    Finger().Tap(Shown("AdCard"));
    ASSERT_TRUE(TopLayer::IsOpen());
    ASSERT_TRUE(RunUntil([] { return !TopLayer::IsOpen(); }));
    ASSERT_TRUE(RunUntil([&] { return cards() > before; }));
    EXPECT_FALSE(Shown("AdCard"));
    EXPECT_GT(User::Me()->GetBalance("coins"), coins);
    EXPECT_EQ(StoredPlayer().Balance("extraChestToken"), 0);
    EXPECT_EQ(Tap(Shown("Claim")), "MULTIPLAYER");
    EXPECT_TRUE(RunUntil([] { return TextOf("Currencies/Coins") == std::to_string(User::Me()->GetBalance("coins")); }));
}

TEST_F(Ads, PayForTheFreeChestAtHomeButForTheFirstOfAFullSet) {
    EnterMenuWith({}, [](Account& player) { player.Balance("shopVideoChestToken") = 3; });
    for (const int left : {2, 1, 0}) {
        ASSERT_TRUE(AwaitAd());
        Frames(2);
        EXPECT_TRUE(Shown("FreeChest/Value"));
        Finger().Tap(Shown("FreeChest/Tile"));
        EXPECT_EQ(TopLayer::IsOpen(), left < 2);
        ASSERT_TRUE(RunUntil([] { return !TopLayer::IsOpen() && Settle() == "CHEST_OPEN"; }));
        EXPECT_EQ(StoredPlayer().Balance("shopVideoChestToken"), left);
        Open("MULTIPLAYER");
    }
    Frames(2);
    EXPECT_TRUE(Shown("FreeChest/Timer"));
    Finger().Tap(Shown("FreeChest/Tile"));
    EXPECT_FALSE(TopLayer::IsOpen());
    EXPECT_EQ(Settle(), "MULTIPLAYER");
    PassTime(4 * 3600);
    EXPECT_TRUE(RunUntil([] { return !!Shown("FreeChest/Value"); }, 15)) << "the next token is there";
}

TEST_F(Ads, ChestsWhoseTokensAreDueAskForThemTogetherAndOnce) {
    EnterMenuWith({}, [](Account& player) {
        for (const char* tokens : {"shopVideoChestToken", "sponsorChestToken"})
            player.Balance(tokens) = 0;
    });
    constexpr int plenty = 1000;
    const auto countDown = [] {
        for (const char* chest : {"shopVideoChest", "sponsorChest"})
            VideoChest::CountDown(chest);
    };
    countDown();
    PassTime(48 * 3600);
    LossyLine line;
    line.requestsToLose = plenty;
    for (int frame = 0; frame < 150; ++frame, Frames())
        countDown();
    EXPECT_GT(line.requestsToLose, plenty - 20);
    line.requestsToLose = 0;
    EXPECT_TRUE(RunUntil([&] {
        countDown();
        return User::Me()->GetBalance("shopVideoChestToken") > 0;
    })) << "the server is back";
    TakeErrors();
}

TEST_F(Ads, HideNoLeagueThatHasBeenReachedJustBefore) {
    ProfileItem::oldSkillRating.reset();
    EnterMenuWith({}, [](Account& player) {
        player.SkillRating = 590;
        player.Balance("shopVideoChestToken") = 2;
    });
    ASSERT_TRUE(AwaitAd());
    Open("GARAGE");
    ChangePlayer([](Account& player) { player.SkillRating = 610; });
    Refresh();
    Open("MULTIPLAYER");
    Finger().Tap(Shown("FreeChest/Tile"));
    ASSERT_TRUE(TopLayer::IsOpen());
    ASSERT_TRUE(RunUntil([] { return !TopLayer::IsOpen() && Settle() == "CHEST_OPEN"; }));
    MenuStateController::OpenMenu("MULTIPLAYER");
    EXPECT_TRUE(RunUntil([] { return MenuStateController::Instance()->CurrentMenuState() == "LEAGUE_UP"; }));
}

class AdsInAnOutage : public Ads, public testing::WithParamInterface<std::tuple<Outage, double>> {
protected:
    void Watch(const Ref<SceneObject>& offer) {
        const auto [outage, seconds] = GetParam();
        ASSERT_TRUE(AwaitAd());
        Finger().Tap(offer);
        ASSERT_TRUE(TopLayer::IsOpen());
        LoseServer(outage);
        ASSERT_TRUE(RunUntil([] { return !TopLayer::IsOpen(); }));
    }

    static constexpr int framesPerSecond = 50;
};

TEST_P(AdsInAnOutage, BringTheirChestWithTheServer) {
    const auto [outage, seconds] = GetParam();
    EnterMenuWith({}, [](Account& player) { player.Balance("shopVideoChestToken") = 2; });
    const int coins = User::Me()->GetBalance("coins");
    Watch(Shown("FreeChest/Tile"));
    Frames(int(seconds * framesPerSecond));
    EXPECT_EQ(OpenPopupName(), "");
    const bool isLeft = bool(Shown("Waiting/GiveUp"));
    EXPECT_EQ(isLeft, seconds > 8);
    if (isLeft) {
        EXPECT_EQ(Tap(Shown("Waiting/GiveUp")), "MULTIPLAYER");
        Frames(150);
        EXPECT_FALSE(Shown("FreeChest/Value")) << "a second one might be watched in vain";
        if (outage == Outage::Refused)
            EXPECT_EQ(Open("GARAGE"), "GARAGE");
    }
    RegainServer(outage);
    EXPECT_TRUE(RunUntilReally([&] { return User::Me()->GetBalance("coins") > coins; }));
    EXPECT_EQ(Settle(), isLeft && outage == Outage::Refused ? "GARAGE" : "CHEST_OPEN") << "nobody is led away";
    EXPECT_EQ(OpenPopupName(), "");
    EXPECT_EQ(StoredPlayer().Balance("shopVideoChestToken"), 1);
    TakeErrors();
}

TEST_P(AdsInAnOutage, HalveAChestsTimeWithTheServer) {
    const auto [outage, seconds] = GetParam();
    EnterMenuWith({}, [](Account& player) {
        player.Balance("chestHalveToken") = 2;
        GiveChest(player, "raceChestSmall", ChestState::OPENING, 1000);
    });
    Finger().Tap(Shown("ChestSlot0"));
    Frames(20);
    Watch(Shown("Halve"));
    Frames(20);
    EXPECT_EQ(OpenPopupName(), "ChestEarlyUnlockPopup");
    Display::Press(Key::Escape);
    Frames(int(seconds * framesPerSecond));
    EXPECT_EQ(OpenPopupName(), "");
    PopupManager::Instance()->TextPopup("Notice", "Home");
    RegainServer(outage);
    EXPECT_TRUE(RunUntilReally([] { return User::Me()->Chests.empty(); }));
    Frames(50);
    EXPECT_EQ(OpenPopupName(), "TextPopup");
    EXPECT_EQ(Settle(), "MULTIPLAYER");
    TakeErrors();
}

INSTANTIATE_TEST_SUITE_P(Outages, AdsInAnOutage,
                         testing::Combine(testing::Values(Outage::Refused, Outage::Silent), testing::Values(2., 30.)));

TEST_F(Ads, APlayerWithoutThemHasTheRewardAtOnce) {
    EnterMenuWith({}, [](Account& player) { player.PurchasedIaps = {"com.orvalis.vantor_noads"}; });
    Finger().Tap(button);
    EXPECT_EQ(rewards, 1);
    EXPECT_FALSE(TopLayer::IsOpen());
    EXPECT_FALSE(AwaitAd());
}

TEST_F(CommercialBreaks, WaitForAQuietMomentWithinThePaceOfRacesAndTime) {
    EnterMenuAfterARest();
    EXPECT_EQ(PopupAt("MULTIPLAYER"), "") << "no race";
    Race(1);
    EXPECT_EQ(PopupAt("MULTIPLAYER"), "") << "a single race";
    Race(1);
    EXPECT_EQ(PopupAt("LEVEL_SELECT"), "") << "a screen with another purpose";

    // What came first stays, and the break comes with the next visit.
    Open("GARAGE");
    Open("MULTIPLAYER");
    PopupManager::Instance()->TextPopup("Notice", "Home");
    Frames(75);
    EXPECT_EQ(OpenPopupName(), "TextPopup");
    PopupManager::Instance()->ClosePopup(true);
    ChangePlayer([](Account& player) { player.SkillRating += 12; });
    Open("GARAGE");
    Refresh();
    Open("MULTIPLAYER");
    Frames(75);
    EXPECT_EQ(OpenPopupName(), "") << "trophies fly";
    Frames(200);
    EXPECT_EQ(PopupAt("MULTIPLAYER"), "RewardedInterstitialPopup");

    PopupManager::Instance()->ClosePopup(true);
    Race();
    EXPECT_EQ(PopupAt("MULTIPLAYER"), "") << "too soon after the last";
}

/// Wins and losses, messages, offers and new leagues, as they come on an evening of twenty races.
TEST_F(CommercialBreaks, CoverNothingInAWholeEvening) {
    constexpr const char* breakPopup = "RewardedInterstitialPopup";
    EnterMenuAfterARest([](Account& player) { player.SkillRating = 100; });
    OfferController::Instance()->secondsToSettle = 1;
    OfferController::Instance()->StopAll();
    Settings::Remove("NextZestPassPopupTime");
    std::vector<int> trophiesAtBreaks;
    std::set<std::string> seen;
    for (int race = 0; race < 20; ++race) {
        Race(1);
        PassTime(170);
        ChangePlayer([&](Account& player) {
            player.SkillRating += race % 3 == 1 ? -6 : 24;
            player.Balance(Currency::passTokens) += 14;
            player.AdminMessage = race % 7 == 4 ? "Good evening!" : "";
        });
        Open("GARAGE");
        Refresh();
        MenuStateController::OpenMenu("MULTIPLAYER");
        std::string before;
        for (int frame = 0; frame < 300; ++frame) {
            Frames();
            const std::string popup = OpenPopupName();
            const bool isOffer = popup.ends_with("BundlePopup") || popup == "ZestPassFullPopup";
            if ((popup == breakPopup || isOffer) && before != popup) {
                EXPECT_EQ(before, "");
                EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "MULTIPLAYER");
                EXPECT_FALSE(ProfileItem::AreTrophiesFlying()) << popup;
                if (popup == breakPopup)
                    trophiesAtBreaks.push_back(User::Me()->SkillRating);
            }
            before = popup;
            seen.insert(popup.empty() ? MenuStateController::Instance()->CurrentMenuState() : popup);
        }
        if (OpenPopupName() == breakPopup)
            Tap(Shown("Decline"));
        PopupManager::Instance()->ClosePopup(true);
    }
    EXPECT_THAT(trophiesAtBreaks, testing::Each(testing::Ge(150)));
    EXPECT_THAT(trophiesAtBreaks.size(), testing::AllOf(testing::Ge(2), testing::Le(6)));
    EXPECT_THAT(seen, testing::IsSupersetOf({"TextPopup", "LEAGUE_UP", "BundlePopup", "ZestPassFullPopup"}));
}

TEST_F(CommercialBreaks, SpareBeginnersAndWhoeverHasBoughtAnything) {
    for (const auto& shape : std::initializer_list<PlayerChange>{
             [](Account& player) { player.SkillRating = 149; },
             [](Account& player) { player.PurchasedIaps = {"com.orvalis.vantor_gems1"}; }}) {
        EnterMenuAfterARest(shape);
        Race();
        EXPECT_EQ(PopupAt("MULTIPLAYER"), "");
        StopServer();
        StartServer();
    }
}

TEST_F(CommercialBreaks, CanBeDeclinedAndCostNothingThen) {
    EnterMenuAfterARest();
    Race();
    ASSERT_EQ(PopupAt("MULTIPLAYER"), "RewardedInterstitialPopup");
    Tap(Shown("Decline"));
    Frames(500);
    EXPECT_FALSE(TopLayer::IsOpen());
    EXPECT_EQ(OpenPopupName(), "");
    EXPECT_EQ(Settings::Int(AdManager::RewardedInterstitialSkipPrefKey), 1);
}

TEST_F(CommercialBreaks, BringAChestToWhoeverLetsThemRun) {
    EnterMenuAfterARest();
    Race();
    ASSERT_EQ(PopupAt("MULTIPLAYER"), "RewardedInterstitialPopup");
    ASSERT_TRUE(RunUntil([] { return TopLayer::IsOpen(); }, 8));
    ASSERT_TRUE(RunUntil([] { return !TopLayer::IsOpen(); }, 8));
    EXPECT_TRUE(RunUntil([] { return User::Me()->Chests.size() == 1; }));
    EXPECT_EQ(OpenPopupName(), "");
}

TEST_F(CommercialBreaks, PromiseAndBringCoinsWhereNoSlotIsFree) {
    EnterMenuAfterARest([](Account& player) {
        for (int chest = 0; chest < 4; ++chest)
            GiveChest(player, "raceChestSmall", ChestState::CLOSED);
    });
    Race();
    ASSERT_EQ(PopupAt("MULTIPLAYER"), "RewardedInterstitialPopup");
    EXPECT_EQ(TextOf("RewardedInterstitialPopup/Words"), Texts::Of("AD_BREAK_COINS"));
    const int coins = User::Me()->GetBalance("coins");
    EXPECT_TRUE(RunUntil([&] { return User::Me()->GetBalance("coins") > coins; }, 20));
}

TEST_F(CommercialBreaks, WithoutARewardComeOnlyWhereTheyAreTried) {
    ChangeGameData([](Json& data) { data.Find("AdSettings")->Set("UseRewardedInterstitials", false); });
    for (const bool failsToShow : {false, true}) {
        EnterMenuAfterARest({}, {.hasPlainBreaks = true, .failsToShow = failsToShow});
        Race();
        ASSERT_EQ(PopupAt("MULTIPLAYER"), "InterstitialPopup");
        EXPECT_EQ(RunUntil([] { return TopLayer::IsOpen(); }, 8), !failsToShow);
        ASSERT_TRUE(RunUntil([] { return !TopLayer::IsOpen() && OpenPopupName().empty(); }, 8));
        EXPECT_TRUE(User::Me()->Chests.empty());
    }
}

TEST_F(CommercialBreaks, AreLeftOutOrEndAtOnceWhereTheyFail) {
    bool hasFailed = false;
    AdManager::OnRewardedInterstitialAdFailedToLoad.Add(this, [&](const AdReport&) { hasFailed = true; });
    EnterMenuWith({.failsToLoad = true}, [](Account& player) { player.SkillRating = 200; });
    ASSERT_TRUE(RunUntil([&] { return hasFailed; }, 40));
    PassTime(600);
    Race();
    EXPECT_EQ(PopupAt("MULTIPLAYER"), "");

    EnterMenuAfterARest({}, {.failsToShow = true});
    Race();
    ASSERT_EQ(PopupAt("MULTIPLAYER"), "RewardedInterstitialPopup");
    EXPECT_TRUE(RunUntil([] { return OpenPopupName().empty(); }, 8));
    EXPECT_TRUE(User::Me()->Chests.empty());
}

} // namespace
