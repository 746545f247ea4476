#include "engine/assets/Assets.h"
#include "engine/documents/Settings.h"
#include "net/game/GameHelper.h"
#include "services/ads/AdButton.h"
#include "services/ads/AdManager.h"
#include "services/platform/LocalAds.h"
#include "services/platform/Services.h"
#include "social/profile/ProfileItem.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/MenuTest.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"

namespace {

using testing::ElementsAre;

class Ads : public MenuTest {
protected:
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

} // namespace
