#include "matchmaking/hub/HubNotices.h"

#include "backend/config/FeatureToggleHelper.h"
#include "backend/data/Shared.h"
#include "backend/data/SharedNewsPopupHelper.h"
#include "backend/player/User.h"
#include "core/StoredTime.h"
#include "economy/offers/OfferController.h"
#include "economy/rewards/DailyLoginRewardManager.h"
#include "economy/rewards/LoginRewardHelper.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "matchmaking/hub/MultiplayerMenuController.h"
#include "progression/career/FtueCupController.h"
#include "progression/leagues/SeasonManager.h"
#include "progression/pass/ZestPassManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"
#include "services/platform/Services.h"
#include "services/platform/SignInService.h"
#include "social/clans/ClanManager.h"
#include "social/community/SocialManager.h"
#include "social/profile/DriverName.h"
#include "startup/Startup.h"
#include "startup/guards/MaintenanceManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

/// True the first time that it is asked about `key` on this device.
bool IsFirstTime(std::string_view key) {
    if (Settings::Int(key) != 0)
        return false;
    Settings::Set(key, 1);
    Settings::Save();
    return true;
}

/// False if it has been queued before.
bool TeachOnce(const std::string& tutorial, std::string_view key) {
    if (Settings::Int(key) != 0)
        return false;
    MenuTutorialController::QueueOnce(tutorial, key);
    MenuTutorialController::Instance()->CheckOnceLaidOut();
    return true;
}

bool IsPastFirstCup() {
    return FtueCupController::Instance()->IsFtueCupFinished();
}

bool HasCareerMedals() {
    return RaceGoalManager::Instance()->GetTotalMedalsCollected() > 0;
}

// Each of the following tells whether it was due. Home asks only when nothing else shows or is on its way.

bool SuggestSignIn() {
    return User::Me()->VersionResult == "UP_TO_DATE" && HubNotices::SuggestSocialLogin();
}

bool AskForName() {
    if (!IsPastFirstCup() || !std::exchange(DriverName::isWanted, false))
        return false;
    DriverName::Ask("", [](const std::string&) {}, [] {});
    return true;
}

bool ShowAdminMessage() {
    const std::shared_ptr<User> me = User::Me();
    if (me->AdminMessage.empty())
        return false;
    PopupManager::Instance()->TextPopup(me->AdminMessage, "")->EnableCloseButton(false);
    me->ResetAdminMessage();
    return true;
}

bool ShowSeasonEnd() {
    const Ref<SeasonManager>& seasons = SeasonManager::Instance();
    if (!seasons || !seasons->ShouldShowSeasonEndPopup())
        return false;
    seasons->ShowSeasonEndPopup();
    MultiplayerMenuController::Instance()->zestPassPopupShowed = true;
    return true;
}

bool ShowNews() {
    if (!SharedNewsPopupHelper::ShouldShowNews() || !IsPastFirstCup())
        return false;
    PopupManager::Instance()->OpenPopup("SharedNewsPopup")->Get<SharedNewsPopupHelper>()->ShowNews();
    return true;
}

bool ShowLostConnection() {
    constexpr std::string_view lostConnectionKey = "ShowDisconnectPopup";
    if (Settings::Int(lostConnectionKey) < 1)
        return false;
    Settings::Set(lostConnectionKey, 0);
    PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_CONTENT_DISCONNECTED"),
                                         Texts::Of("ERRORPOPUP_CONNECTION_FAILED"));
    return true;
}

bool ShowIncomingMaintenance() {
    MaintenanceManager& maintenance = *MaintenanceManager::Instance();
    if (!maintenance.ShouldShowIncomingMaintenancePopup)
        return false;
    maintenance.ShowIncomingMaintenancePopup();
    return true;
}

bool ShowLoginReward() {
    if (!LoginRewardHelper::HasLoginReward() || !IsPastFirstCup())
        return false;
    LoginRewardHelper::ShowReceivedLoginReward();
    return true;
}

bool TeachCareer() {
    constexpr int neededTrophies = 175;
    return IsPastFirstCup() && User::Me()->SkillRating >= neededTrophies && !HasCareerMedals() &&
           TeachOnce("MODE_ADVENTURE", "tutorial_adventure_shown");
}

bool TeachShop() {
    return MenuStateController::HasTemplate("SHOP") &&
           User::Me()->SkillRating >= Shared::sharedData().Rank.ShopTutorial &&
           TeachOnce("OPEN_SHOP", "tutorial_shop_shown");
}

bool TeachTrophyRoad() {
    constexpr std::string_view shownKey = "tutorial_trophy_road_shown";
    if (User::Me()->SkillRating < Shared::sharedData().Rank.TrophyRoadTutorial)
        return false;
    // The lesson is to claim this kart.
    return User::Me()->IsUnlocked("KART_DIRT") ? IsFirstTime(shownKey) : TeachOnce("TROPHY_ROAD", shownKey);
}

bool TeachTeams() {
    return MenuStateController::HasTemplate("CLAN_MENU_SEARCH") &&
           FeatureToggleHelper::GetToggle(FeatureToggleType::Clans) &&
           User::BestSkillRating() >= Shared::sharedData().Rank.Teams && IsPastFirstCup() && !User::Me()->HasClan() &&
           TeachOnce("TUTORIAL_TEAMS", "tutorial_enter_a_team_shown");
}

bool ShowCalendar() {
    const Ref<DailyLoginRewardManager>& calendar = DailyLoginRewardManager::Instance();
    if (User::Me()->SkillRating < Shared::sharedData().DailyRewards.StartRank || !calendar ||
        !calendar->CanShowPopup() || MenuTutorialController::Instance()->IsTutorial())
        return false;
    calendar->ShowRewardPopup();
    return true;
}

bool TellOfLostTeam() {
    if (!ClanManager::IsRemovalUntold())
        return false;
    ClanManager::TellOfRemoval();
    return true;
}

bool ShowCommunity() {
    if (!SocialManager::CanShowDiscordPopup())
        return false;
    SocialManager::Instance()->ShowDiscordPopup();
    return true;
}

/// Once a week, to who has been shown the shop.
bool OfferPass() {
    constexpr std::string_view nextTimeKey = "NextZestPassPopupTime";
    constexpr TimeSpan week{7 * TimeSpan::ticksPerDay};
    if (User::BestSkillRating() < Shared::sharedData().Rank.ShopTutorial ||
        !ZestPassManager::Instance()->ZestPassEnabled() || ZestPassManager::IsZestPassActive() ||
        MultiplayerMenuController::Instance()->zestPassPopupShowed ||
        Time::UtcNow() < StoredTime::Get(nextTimeKey, week))
        return false;
    StoredTime::Set(nextTimeKey, Time::UtcNow() + week);
    Settings::Save();
    ZestPassManager::ShowZestPassPopup();
    return true;
}

bool OfferBundles() {
    OfferController::Instance()->CheckBundles();
    return true;
}

/// The most pressing first.
constexpr bool (*notices[])() = {
    SuggestSignIn,
    AskForName,
    ShowAdminMessage,
    ShowSeasonEnd,
    ShowNews,
    ShowLostConnection,
    ShowIncomingMaintenance,
    ShowLoginReward,
    TeachCareer,
    TeachShop,
    TeachTrophyRoad,
    TeachTeams,
    ShowCalendar,
    TellOfLostTeam,
    OfferPass,
    ShowCommunity,
    OfferBundles,
};

} // namespace

void HubNotices::ShowMostPressing() {
    for (const auto show : notices)
        if (show())
            return;
}

void HubNotices::ShowDailyReward() {
    ShowCalendar();
}

void HubNotices::TellOfLostConnection() {
    if (!PopupManager::Instance()->IsPopupActive())
        ShowLostConnection();
}

bool HubNotices::SuggestSocialLogin() {
    PopupManager& popups = *PopupManager::Instance();
    if (!Services::signIn->IsAvailable() || !IsPastFirstCup() || Startup::HasUsedSocialLogin() ||
        popups.IsPopupActive() || !LevelManager::Instance()->IsMainMenu() || !IsFirstTime("social_login_suggested"))
        return false;
    popups.OpenPopup("SocialLoginSuggestionPopup", {}, [](bool isAccepted) {
        if (isAccepted)
            Startup::Instance()->SocialLogin();
    });
    return true;
}
