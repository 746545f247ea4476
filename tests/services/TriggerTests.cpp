#include "backend/config/ABTestManager.h"
#include "economy/offers/KartSegmentOfferController.h"
#include "economy/offers/OfferController.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/shop/ShopController.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/base/Files.h"
#include "engine/scene/Scenes.h"
#include "garage/drivers/CharacterSelectionController.h"
#include "garage/drivers/TutorialCustomizationGenerator.h"
#include "garage/karts/KartSkinMenuController.h"
#include "garage/panels/KartUnlockMenuController.h"
#include "garage/parts/UpgradeMenuController.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/screen/MatchmakingDisplayController.h"
#include "net/game/GameHelper.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/pass/ZestPassManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/goals/RaceGoalManager.h"
#include "race/results/ResultsController.h"
#include "race/tutorials/LightningTutorial.h"
#include "race/tutorials/StartBoostTutorial.h"
#include "race/tutorials/SteeringTutorialHelper.h"
#include "race/tutorials/TutorialHelper.h"
#include "race/tutorials/WeaponTutorialHelper.h"
#include "services/ads/AdManager.h"
#include "services/ads/BreakPopups.h"
#include "services/consent/ConsentPopupHelper.h"
#include "services/consent/PersonalizedAdsPopupHelper.h"
#include "services/notifications/LocalNotificationSender.h"
#include "services/store/Purchaser.h"
#include "social/clanmenus/ClanForms.h"
#include "social/clanmenus/ClanInvites.h"
#include "social/clanmenus/ClanMenuController.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clanmenus/LeaveClanPopupHelper.h"
#include "social/clans/ClanManager.h"
#include "social/friends/FriendContainerHelper.h"
#include "social/friends/FriendManager.h"
#include "social/friends/FriendsPopupController.h"
#include "social/parts/PartRequestPopup.h"
#include "social/profile/ProfileMenuController.h"
#include "startup/StartupLoadingController.h"
#include "startup/assets/AssetDownloadManager.h"
#include "startup/assets/AssetDownloadPopup.h"
#include "ui/popups/PopupController.h"
#include "ui/tutorial/MenuTutorialController.h"
#include "weapons/core/WeaponController.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace {

constexpr const char* notesVariable = "VANTOR_HEARD_TRIGGERS";

struct Trigger {
    std::string_view name;
    void (*listen)(std::string_view name);
};

void Note(std::string_view name) {
    std::ofstream(std::getenv(notesVariable), std::ios::app) << name << '\n';
}

template<class... A>
void Listen(Event<A...>& trigger, std::string_view name) {
    trigger.Add([name, isKnown = false](const A&...) mutable {
        if (!std::exchange(isKnown, true))
            Note(name);
    });
}

#define TRIGGER(event)                                                                                                 \
    Trigger {                                                                                                          \
        #event, [](std::string_view name) { Listen(event, name); }                                                     \
    }

/// What `EventCatalogue.cpp` listens to, but for what nothing leads to yet: offers of a kart's parts, and the form for
/// teams on a screen of its own.
constexpr Trigger triggers[] = {
    TRIGGER(RaceController::OnRaceStart),
    TRIGGER(GameHelper::OnGameFinished),
    TRIGGER(RaceGoalManager::OnCareerRaceStart),
    TRIGGER(RaceGoalManager::OnCareerRaceEnd),
    TRIGGER(LapCheck::OnPlayerFinished),
    TRIGGER(GameHelper::OnBeginConnect),
    TRIGGER(GameHelper::OnConnected),
    TRIGGER(GameHelper::OnConnectionFailed),
    TRIGGER(GameHelper::OnDisconnected),
    TRIGGER(MatchmakingHelper::OnJoinedMatchmaking),
    TRIGGER(MatchmakingDisplayController::OnCancelMatchmaking),
    TRIGGER(MatchmakingHelper::OnMatchFound),
    TRIGGER(MatchmakingHelper::OnBeginConnect),
    TRIGGER(MatchmakingHelper::OnConnected),
    TRIGGER(MatchmakingHelper::OnConnectionFailed),
    TRIGGER(MatchmakingHelper::OnDisconnected),
    TRIGGER(SteeringTutorialHelper::OnSteeringTutorialOpened),
    TRIGGER(SteeringTutorialHelper::OnSteeringTutorialClosed),
    TRIGGER(WeaponTutorialHelper::OnTutorialOpened),
    TRIGGER(WeaponTutorialHelper::OnTutorialClosed),
    TRIGGER(CharacterSelectionPopupHelper::DriverChosen),
    TRIGGER(ResultsController::NamePopUpShown),
    TRIGGER(PopupController::DriverNameEntered),
    TRIGGER(CharacterSelectionController::CharacterAppearanceChanged),
    TRIGGER(WeaponController::CollectCrate),
    TRIGGER(WeaponController::PowerUpActivated),
    TRIGGER(LapCheck::CrossedCheckpoint),
    TRIGGER(LapCheck::FinishedFirstLap),
    TRIGGER(SteeringTutorialHelper::OnDriftTutorialOpened),
    TRIGGER(SteeringTutorialHelper::OnDriftTutorialClosed),
    TRIGGER(StartBoostTutorial::OnStartBoostTutorialOpened),
    TRIGGER(StartBoostTutorial::OnStartBoostTutorialClosed),
    TRIGGER(LightningTutorial::OnLightningChargeTutorialOpened),
    TRIGGER(LightningTutorial::OnLightningChargeTutorialClosed),
    TRIGGER(TutorialHelper::OnGameTutorialOpened),
    TRIGGER(TutorialHelper::OnGameTutorialClosed),
    TRIGGER(MenuTutorialController::OnMenuTutorialOpened),
    TRIGGER(MenuTutorialController::OnMenuTutorialClosed),
    TRIGGER(CharacterSelectionPopupHelper::OnCharacterSelectionConfirmed),
    TRIGGER(TutorialCustomizationGenerator::OnCharacterSelectionConfirmed),
    TRIGGER(Scenes::loaded),
    TRIGGER(ConsentPopupHelper::OnPrivacyPolicyAccepted),
    TRIGGER(LocalNotificationSender::OnOpenedAppFromLocalNotification),
    TRIGGER(AssetDownloadManager::PADFunnelStep),
    TRIGGER(AssetDownloadPopup::PADFunnelStep),
    TRIGGER(StartupLoadingController::OnHandleDownloadingAssetsPopup),
    TRIGGER(StartupLoadingController::OnCrossPromotionInstall),
    TRIGGER(StartupLoadingController::OnInstallDeepLinkRewardClaimed),
    TRIGGER(ABTestManager::OnTestSegmentAssigned),
    TRIGGER(ABTestManager::OnTestSegmentAssignFailed),
    TRIGGER(ChestOpenMenuController::OnChestCollected),
    TRIGGER(ChestOpenMenuController::OnCustomizationUnlocked),
    TRIGGER(ChestSlotManager::OnOpenEarlyChest),
    TRIGGER(KartUnlockMenuController::OnKartUnlocked),
    TRIGGER(UpgradeMenuController::OnPartUpgraded),
    TRIGGER(KartSkinMenuController::OnKartCustomizationChanged),
    TRIGGER(ZestPassManager::LogZestPassTierAndSeason),
    TRIGGER(LeagueManager::OnLeagueUp),
    TRIGGER(ShopController::OnPurchasedItem),
    TRIGGER(OfferController::OnOfferViewed),
    TRIGGER(OfferController::OnDualOfferViewed),
    TRIGGER(OfferController::OnOfferClicked),
    TRIGGER(OfferController::OnOfferPurchased),
    TRIGGER(KartSegmentOfferController::OnOfferPurchased),
    TRIGGER(Purchaser::OnBeginPurchase),
    TRIGGER(Purchaser::OnSuccessfulPurchase),
    TRIGGER(Purchaser::OnPreRegistrationRewardClaimed),
    TRIGGER(CreateClanPopup::OnClanCreated),
    TRIGGER(ClanProfileMenuController::OnClanJoined),
    TRIGGER(ClanInviteItem::OnClanJoined),
    TRIGGER(LeaveClanPopupHelper::OnClanLeft),
    TRIGGER(ClanMenuController::OnClanRewardClaimed),
    TRIGGER(ClanManager::OnPartDonated),
    TRIGGER(PartRequestPopup::OnPartRequested),
    TRIGGER(ProfileMenuController::OnKickedFromClan),
    TRIGGER(FriendManager::AddedFriendFromDynamicLink),
    TRIGGER(FriendContainerHelper::OnFriendRequestAccepted),
    TRIGGER(FriendsPopupController::OnFriendRequestSent),
    TRIGGER(ProfileMenuController::OnFriendRequestSent),
    TRIGGER(FriendContainerHelper::OnFriendRemoved),
    TRIGGER(ProfileMenuController::OnFriendRemoved),
    TRIGGER(AdManager::OnInterstitialAdRequested),
    TRIGGER(AdManager::OnInterstitialAdLoaded),
    TRIGGER(AdManager::OnInterstitialAdStarted),
    TRIGGER(AdManager::OnInterstitialAdImpression),
    TRIGGER(AdManager::OnInterstitialAdClosed),
    TRIGGER(AdManager::OnInterstitialAdPaid),
    TRIGGER(AdManager::OnInterstitialAdFailedToLoad),
    TRIGGER(AdManager::OnInterstitialAdFailedToShow),
    TRIGGER(AdManager::OnRewardedAdRequested),
    TRIGGER(AdManager::OnRewardedAdLoaded),
    TRIGGER(AdManager::OnRewardedAdStarted),
    TRIGGER(AdManager::OnRewardedAdImpression),
    TRIGGER(AdManager::OnRewardedAdClosed),
    TRIGGER(AdManager::OnRewardedAdEarnedReward),
    TRIGGER(AdManager::OnRewardedAdPaid),
    TRIGGER(AdManager::OnRewardedAdFailedToLoad),
    TRIGGER(AdManager::OnRewardedAdFailedToShow),
    TRIGGER(AdManager::OnRewardedInterstitialAdRequested),
    TRIGGER(AdManager::OnRewardedInterstitialAdLoaded),
    TRIGGER(AdManager::OnRewardedInterstitialAdStarted),
    TRIGGER(AdManager::OnRewardedInterstitialAdImpression),
    TRIGGER(AdManager::OnRewardedInterstitialAdClosed),
    TRIGGER(AdManager::OnRewardedInterstitialAdEarnedReward),
    TRIGGER(AdManager::OnRewardedInterstitialAdPaid),
    TRIGGER(AdManager::OnRewardedInterstitialAdFailedToLoad),
    TRIGGER(AdManager::OnRewardedInterstitialAdFailedToShow),
    TRIGGER(AdManager::OnInterstitialAdCompletionHandled),
    TRIGGER(AdManager::OnRewardedAdCompletionHandled),
    TRIGGER(AdManager::OnRewardedInterstitialAdCompletionHandled),
    TRIGGER(RewardedInterstitialPopupHelper::OnRewardedInterstitialAdDeclined),
    TRIGGER(AdManager::OnMediationSdkInitialized),
    TRIGGER(AdManager::OnAdAdapterInitialized),
    TRIGGER(PersonalizedAdsPopupHelper::OnPersonalizedAdsSuggested),
    TRIGGER(PersonalizedAdsPopupHelper::OnPersonalizedAdsAccepted),
    TRIGGER(PersonalizedAdsPopupHelper::OnPersonalizedAdsDeclined),
};

#undef TRIGGER

/// Tests in which players go everywhere, some of them on two devices.
constexpr const char* walk[] = {
    "Ads.ThatAreMissingOrFailLeaveTheScreenUsable",
    "ChestSlotsAtHome.GemsOpenAChestOnceAlthoughTheReplyComesLate",
    "ClanScreens.AFriendsTeamIsFoundByPressingSearchAgain",
    "ClanScreens.ALeaderGivesRolesSendsMembersOffAndInvitesOthersFromTheirProfiles",
    "ClanScreens.ANewcomerAloneFoundsATeamAndItsWordsOutliveTheEvening",
    "ClanScreens.ATeamTellsHowManyTrophiesItAsksForUnlessItInvites",
    "ClanScreens.TapsOnARequestAreAllGivenOnceEvenByWhoLeavesAtOnce",
    "ClanScreens.TheSeasonsChestWaitsOnTheTeamsScreen",
    "CommercialBreaks.AreLeftOutOrEndAtOnceWhereTheyFail",
    "CommercialBreaks.BringAChestToWhoeverLetsThemRun",
    "CommercialBreaks.CoverNothingInAWholeEvening",
    "CommercialBreaks.WithoutARewardComeOnlyWhereTheyAreTried",
    "DriverMenu.AWonKartAndTrailAreMarkedInTheGarage",
    "FirstCup.LeadsANewPlayerFromTheDriverChoiceThroughARaceToTheNextOne",
    "FirstStart.BringsTheGiftOfTheLinkThatTheGameWasInstalledThrough",
    "FirstStart.LeadsThroughConsentAndDownloadAndTheNextStartStraightHome",
    "FriendScreens.AFriendsLinkMakesFriends",
    "FriendScreens.PlayersBecomeFriendsByTheirNumbers",
    "FriendScreens.WhoWasDeclinedCanStillBeAskedFromHisProfile",
    "Lessons.ExplainTheBoltsBeforeTheFirstAndTheBatteryAfterIt",
    "Lessons.TurnTheSecondLapsFirstDriftIntoABoost",
    "LoginRewards.TheCalendarOpensOnceADayAndPaysThatDaysChest",
    "Offers.ABoughtBundleIsShownAndNoLongerOffered",
    "Offers.PartsForAKartAreShownWhenTheStoreReportsThem",
    "Offers.ThePassIsBoughtAndItsTiersSkipped",
    "RaceDisplay.EachOfTheFirstThreeRacesBringsSomeMoreOfIt",
    "Reminders.TheOneThatWasClickedIsToldOnce",
    "RemoteConfig.ASegmentThatTheBackendRefusesChangesNothing",
    "RoomScreens.AFriendLeavesALobbyOfTheirOwnForTheRoomThatTheyAreInvitedTo",
    "RoomScreens.ARoomThatIsSlowToMakeItsGridIsLeftForAnother",
    "RoomScreens.ARoomWhoseServerDoesNotAnswerLeadsBackToTheList",
    "RoomScreens.ASearchAfterTheServersRestartTellsThatItIsGoneAndFindsItTheNextTime",
    "RoomScreens.GoingBackEndsTheSearch",
    "Shop.EveryTileGivesWhatItSaysOrTellsWhyNot",
    "Store.TheGiftForEarlyFansComesOnce",
    "Upgrades.AKartFromTheRoadIsPresentedEvenIfAnotherReplyComesFirst",
    "Upgrades.TheTutorialsLeaveOneButtonAtATimeAndThenAllAgain",
};

/// In a test that belongs to the walk, also on the second player's device.
class TriggerNotes : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        for (const Trigger& trigger : triggers)
            trigger.listen(trigger.name);
    }
};

const bool isListening = [] {
    if (std::getenv(notesVariable))
        testing::UnitTest::GetInstance()->listeners().Append(new TriggerNotes);
    return true;
}();

} // namespace

TEST(AnalyticsCatalogue, NothingWaitsForATriggerThatNoPlayerRaises) {
#ifdef VANTOR_SANITIZE
    GTEST_SKIP() << "all that it runs is in the sanitized run already";
#endif
    namespace fs = std::filesystem;
    const std::string notes = fs::temp_directory_path() / fmt::format("triggers-{}", getpid());
    const std::string program = fs::canonical("/proc/self/exe");
    const std::string command =
        fmt::format("{}={} {} --gtest_filter={} >/dev/null 2>&1", notesVariable, notes, program, fmt::join(walk, ":"));
    std::system(command.c_str());
    const std::string heard = "\n" + Files::ReadText(notes).value_or("");
    fs::remove(notes);
    std::vector<std::string_view> unheard;
    for (const Trigger& trigger : triggers)
        if (!heard.contains(fmt::format("\n{}\n", trigger.name)))
            unheard.push_back(trigger.name);
    EXPECT_THAT(unheard, testing::IsEmpty());
}
