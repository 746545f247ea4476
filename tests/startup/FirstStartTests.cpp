#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "services/consent/AppTrackingManager.h"
#include "services/platform/LocalAssetPack.h"
#include "services/platform/LocalTrackingPermission.h"
#include "services/platform/Services.h"
#include "startup/StartupLoadingController.h"
#include "startup/assets/AssetDownloadManager.h"
#include "startup/assets/AssetDownloadPopup.h"
#include "startup/splash/LoadSceneAfterVideo.h"
#include "support/Display.h"
#include "support/StartTest.h"

#include <filesystem>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class FirstStart : public StartTest {
protected:
    void LeaveFile(const std::string& name, std::string_view content) {
        std::filesystem::create_directories(ScratchFolder() + "/player");
        Files::Write(ScratchFolder() + "/player/" + name, content);
    }

    void OfferSignIn(std::string_view account) { LeaveFile("sign-in.json", account); }

    static void AnswerAds(std::string_view button) {
        ASSERT_TRUE(AwaitPopup("PersonalizedAdsPopup"));
        Press(button);
    }
};

TEST_F(FirstStart, LeadsThroughConsentAndDownloadAndTheNextStartStraightHome) {
    Launch();
    ASSERT_TRUE(AwaitPopup("ConsentPopup"));
    EXPECT_FALSE(Offers("PrivacyPolicy"));
    Press("Ok");
    Consent();
    AnswerAds("MoreInfo");
    Press("Ok");
    AnswerAds("Ok");
    ASSERT_TRUE(AwaitPopup("DownloadingAssetsPopup"));
    Press("Go");
    ASSERT_TRUE(AwaitHome());
    Frames(2);
    EXPECT_FALSE(Popup()) << testing::PrintToString(Display::Words());
    EXPECT_EQ(Settings::Int("PERSONALIZED_ADS"), 1);
    const int id = User::Me()->Id;

    StartGame(port);
    ASSERT_TRUE(AwaitLogin());
    OpenScene("splash");
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsStartup(); }, 2));
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }, 0.5));
    EXPECT_EQ(User::Me()->Id, id);
    EXPECT_EQ(Settings::Int("SESSION_COUNT"), 2);
}

TEST_F(FirstStart, DownloadsOnceWhileThePlayerGoesOn) {
    std::vector<std::string> steps;
    AssetDownloadManager::PADFunnelStep.Add(this, [&](std::string step) { steps.push_back(step); });
    Launch();
    Services::assetPacks = std::make_shared<LocalAssetPack>(LocalAssetPack::Delivery{.bytes = 3 << 20, .seconds = 3});
    Consent();
    AnswerAds("Decline");
    ASSERT_TRUE(AwaitPopup("DownloadingAssetsPopup"));
    EXPECT_THAT(PopupText(), HasSubstr("3.00 MB"));
    Press("Go");
    ASSERT_TRUE(AwaitHome());
    EXPECT_FALSE(AssetDownloadManager::IsDownloaded());
    ASSERT_TRUE(RunUntil(AssetDownloadManager::IsDownloaded));
    EXPECT_THAT(steps, ElementsAre("load_started", "load_finished"));
}

TEST_F(FirstStart, BringsTheGiftOfTheLinkThatTheGameWasInstalledThrough) {
    std::vector<std::string> campaigns;
    StartupLoadingController::OnCrossPromotionInstall.Add(
        this, [&](const StartupLoadingController::Conversion& told) { campaigns.push_back(told.campaign); });
    LeaveFile("install.json",
              R"({"deferredLink": {"kart_skin_id": "KART_KART_SKIN_3"}, "conversion": {"campaign": "spring"}})");
    Launch();
    Consent();
    AnswerAds("Decline");
    ASSERT_TRUE(AwaitPopup("DeeplinkRewardPopup"));
    Press("Close");
    ASSERT_TRUE(AwaitPopup("DownloadingAssetsPopup"));
    EXPECT_TRUE(RunUntil([] { return Settings::Text("KART_KART") == "KART_KART_SKIN_3"; }));
    EXPECT_THAT(StoredPlayer().Cars.at(0).Skins, testing::Contains("KART_KART_SKIN_3"));
    AssetDownloadPopup::OnDownloadOnDemandFTUE.Raise();
    EXPECT_THAT(campaigns, ElementsAre("spring"));
}

TEST_F(FirstStart, IgnoresALinkThatNamesAGiftOfItsOwnChoosing) {
    LeaveFile("install.json", R"({"deferredLink": {"kart_skin_id": "KART_KART_SKIN_4"}, "conversion": 7})");
    Launch();
    Consent();
    AnswerAds("Decline");
    ASSERT_TRUE(AwaitPopup("DownloadingAssetsPopup"));
    EXPECT_NE(Settings::Text("KART_KART"), "KART_KART_SKIN_4");
}

TEST_F(FirstStart, IsSkippedForAnAccountThatTheSignInBringsBack) {
    OfferSignIn(R"({"id": "ada-of-the-platform", "seconds": 1})");
    Launch();
    Consent();
    ChangePlayer([](Account& player) { player.SkillRating = 900; });
    AnswerAds("Decline");
    EXPECT_EQ(PopupText(), Texts::Of("POPUP_ACCOUNT_SEARCH"));
    ASSERT_TRUE(AwaitPopup("AccountFoundPopup"));
    ASSERT_TRUE(AwaitHome());
    EXPECT_TRUE(RunUntil([] { return !PopupManager::Instance()->IsPopupActiveWithName("AccountFound"); }, 2));

    Launch();
    ASSERT_TRUE(AwaitHome());
    EXPECT_EQ(Backend::Instance()->SocialId(), "ada-of-the-platform");
    EXPECT_FALSE(log.contains("ada-of-the-platform"));

    OfferSignIn("{}");
    Launch();
    ASSERT_TRUE(AwaitHome());
    EXPECT_FALSE(Startup::HasUsedSocialLogin());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Social login failed")));
}

TEST_F(FirstStart, TakesTheSystemsWordOnTracking) {
    using enum TrackingStatus;
    struct Case {
        TrackingStatus status, answer;
        int stored;
    };
    for (const auto [status, answer, stored] : {Case{AUTHORIZED, DENIED, 1}, Case{RESTRICTED, AUTHORIZED, 0},
                                                Case{NOT_DETERMINED, AUTHORIZED, 1}, Case{NOT_DETERMINED, DENIED, 0}}) {
        StartGame(port);
        Services::trackingPermission = std::make_shared<LocalTrackingPermission>(status, answer);
        OpenScene("startup");
        Consent();
        if (status == NOT_DETERMINED)
            AnswerAds("Ok");
        ASSERT_TRUE(AwaitPopup("DownloadingAssetsPopup"));
        EXPECT_EQ(Settings::Int("PERSONALIZED_ADS", -1), stored);
    }
}

using LaterStart = StartTest;

TEST_F(LaterStart, AsksOnceForNewTermsAndOffersTheirLink) {
    PlayOnce();
    ChangeSetting("CurrentEulaVersion", 4);
    ChangeGameData([](Json& data) { data.Find("Links")->Set("Eula", "https://example.org/terms"); });
    Launch();
    ASSERT_TRUE(AwaitPopup("ConsentUpdatedTermsPopup"));
    EXPECT_TRUE(Offers("Terms"));
    EXPECT_FALSE(Offers("PrivacyPolicy"));
    Consent();
    ASSERT_TRUE(AwaitHome());

    Launch();
    EXPECT_TRUE(AwaitHome());

    // A guest has a cup behind them, and no terms.
    Settings::Remove("LatestAcceptedEula");
    Launch();
    ASSERT_TRUE(AwaitPopup("ConsentUpdatedTermsPopup"));
    EXPECT_TRUE(AwaitHeader("CONSENT_TITLE"));
}

TEST_F(LaterStart, WaitsForAMissingPackThroughCancellingAndFailing) {
    PlayOnce();
    Launch();
    Services::assetPacks = std::make_shared<LocalAssetPack>(
        LocalAssetPack::Delivery{.bytes = 1 << 20, .seconds = 0.2, .cancellations = 1, .failures = 11});
    ASSERT_TRUE(AwaitPopup("DownloadingAssetsPopup"));
    Press("Download");
    EXPECT_TRUE(Offers("Progress"));
    ASSERT_TRUE(RunUntil([] { return !Offers("Progress"); }));

    Press("Download");
    ASSERT_TRUE(RunUntil([&] { return log.contains("failed after 10 tries!"); }));
    EXPECT_TRUE(LevelManager::Instance()->IsStartup());
    Press("Download");
    ASSERT_TRUE(AwaitHome());
    EXPECT_TRUE(AssetDownloadManager::IsDownloaded());
}

TEST_F(LaterStart, AButtonCanFetchThePackAtAnyTime) {
    PlayOnce();
    Launch();
    ASSERT_TRUE(AwaitHome());
    Services::assetPacks = std::make_shared<LocalAssetPack>(LocalAssetPack::Delivery{.bytes = 1 << 20, .seconds = 1});
    CreateFromJson(R"({"components": [{"type": "ForceDownloadButton"}]})")->Get<ForceDownloadButton>()->ForceDownload();
    ASSERT_TRUE(AwaitPopup("DownloadingAssetsPopup"));
    EXPECT_TRUE(RunUntil([] { return !PopupManager::Instance()->IsPopupActive(); }));
}

TEST_F(LaterStart, HidesWhatASystemHasNoUseFor) {
    StartGame(port);
    const auto isShown = [this](const std::string& rule) {
        return CreateFromJson(R"({"components": [{"type": "PlatformDependentObjectEnabler", )" + rule + "}]}")
            ->ActiveSelf();
    };
    const std::string here = R"("disableOnPlatforms": [")" + Device::Platform() + R"("])";
    EXPECT_FALSE(isShown(here));
    EXPECT_TRUE(isShown(R"("disableOnPlatforms": ["Elsewhere"])"));
    EXPECT_TRUE(isShown(here + R"(, "systemVersionToggle": "OnlyDisableOnIOS14")"));
    Services::trackingPermission =
        std::make_shared<LocalTrackingPermission>(TrackingStatus::DENIED, TrackingStatus::DENIED);
    EXPECT_TRUE(isShown(here + R"(, "systemVersionToggle": "OnlyEnableOnIOS14")"));
}

TEST_F(LaterStart, MayShowTheLogoAfterTheFilm) {
    PlayOnce();
    OpenScene("splash");
    Scenes::FindFirst<LoadSceneAfterVideo>()->skipSecondarySplash = false;
    const double begin = Time::RealNow();
    ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsStartup(); }));
    EXPECT_NEAR(Time::RealNow() - begin, 1.4 + 0.9, 0.1);
}

} // namespace
