#include "matchmaking/hub/MultiplayerMenuController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "matchmaking/hub/HubNotices.h"
#include "progression/career/FtueCupController.h"
#include "progression/leagues/LeagueManager.h"
#include "startup/assets/AssetDownloadManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

void OpenIfReached(const std::string& menuState, int neededTrophies, std::string_view titleKey) {
    if (User::BestSkillRating() >= neededTrophies)
        MenuStateController::OpenMenu(menuState);
    else
        ToolTipManager::Instance()->OpenToolTip(
            Texts::Format(Texts::Of("TOOLTIP_REACH_TO_UNLOCK"), neededTrophies, Texts::Of(titleKey)));
}

} // namespace

void MultiplayerMenuController::Describe(Description<MultiplayerMenuController>& d) {
    using Self = MultiplayerMenuController;
    d.Field("playerName", &Self::playerName, Mark::Required);
    d.Field("leagueName", &Self::leagueName, Mark::Required);
    d.Field("leagueIcon", &Self::leagueIcon, Mark::Required);
    d.Field("leagueIconRank", &Self::leagueIconRank, Mark::Required);
    d.Field("nextReward", &Self::nextReward, Mark::Required);
    d.Field("rewardProgress", &Self::rewardProgress, Mark::Required);
    d.Field("rewardTrophies", &Self::rewardTrophies, Mark::Required);
    d.Field("normalRoot", &Self::normalRoot, Mark::Required);
    d.Field("claimRoot", &Self::claimRoot, Mark::Required);
    d.Field("timeTrialButton", &Self::timeTrialButton, Mark::Required);
    d.Method("OnQuestButton", &Self::OnQuestButton);
    d.Method("OnLeaderboardButton", &Self::OnLeaderboardButton);
    d.Method("OnSettingsButton", &Self::OnSettingsButton);
    d.Method("OnTimetrialButton", &Self::OnTimetrialButton);
    d.Method("OnTeamsButton", &Self::OnTeamsButton);
}

void MultiplayerMenuController::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &MultiplayerMenuController::ShowLeague);
    Texts::changed.Add(this, &MultiplayerMenuController::ShowLeague);
    Enable();
}

void MultiplayerMenuController::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &MultiplayerMenuController::ShowLeague);
    Texts::changed.Remove(this, &MultiplayerMenuController::ShowLeague);
}

void MultiplayerMenuController::Enable() {
    if (!IsActiveAndEnabled())
        return;
    ShowLeague();
    const bool isPastFirstCup = FtueCupController::Instance()->IsFtueCupFinished();
    timeTrialButton->SetActive(isPastFirstCup && MenuStateController::HasTemplate("TIME_TRIAL"));
    if (isPastFirstCup && !AssetDownloadManager::IsDownloaded())
        Start(OfferDownload());
    else if (!CheckNewLeague())
        HubNotices::ShowMostPressing();
}

Routine MultiplayerMenuController::OfferDownload() {
    constexpr float graceTime = 0.5f;
    co_await Seconds(graceTime);
    if (AssetDownloadManager::IsDownloaded()) {
        Enable();
        co_return;
    }
    Log::Info("OnDemand content not downloaded. Attempting to open download popup!");
    PopupManager::Instance()->OpenPopup("DownloadingAssetsPopup");
}

bool MultiplayerMenuController::CheckNewLeague() {
    if (!MenuStateController::HasTemplate("LEAGUE_UP") ||
        !std::exchange(LeagueManager::Instance()->HasNewLeague, false))
        return false;
    MenuStateController::OpenMenu("LEAGUE_UP");
    return true;
}

void MultiplayerMenuController::ShowLeague() {
    LeagueManager& leagues = *LeagueManager::Instance();
    const std::shared_ptr<User> me = User::Me();
    const std::string name = leagues.GetLeagueName(me->SkillRating);
    const std::string numeral = leagues.GetLeagueIconRank(me->SkillRating);
    playerName->SetText(me->Username);
    leagueName->SetText(name);
    leagueIcon->SetSprite(leagues.GetLeagueIcon(me->SkillRating));
    // A whole name has no room on the badge, and stands beside it.
    leagueIconRank->SetText(numeral == name ? "" : numeral);
    ShowNextReward();
}

void MultiplayerMenuController::ShowNextReward() {
    const int trophies = User::Me()->SkillRating;
    const SharedLeagueReward reward = LeagueManager::GetNextUnclaimedReward();
    const bool isReached = trophies >= reward.TrophyCount;
    const bool canClaim = isReached && MenuStateController::HasTemplate("ARENA_VIEW");
    const int from = LeagueManager::GetPreviousRewardRank(reward.TrophyCount);
    rewardTrophies->SetText(isReached ? std::to_string(trophies) : fmt::format("{}/{}", trophies, reward.TrophyCount));
    rewardProgress->SetFill(isReached ? 1 : InverseLerp(from, reward.TrophyCount, trophies));
    nextReward->SetSprite(LeagueManager::Instance()->GetLeagueRewardSprite(reward.Sprite));
    normalRoot->SetActive(!canClaim);
    claimRoot->SetActive(canClaim);
}

void MultiplayerMenuController::OnQuestButton() {
    if (MenuTutorialController::FtueGatesActive())
        PopupManager::Instance()->ErrorPopup(Texts::Of("TUTORIAL_VIEW_LOCKED"));
    else
        PopupManager::Instance()->OpenPopup("QuestPopup");
}

void MultiplayerMenuController::OnLeaderboardButton() {
    PopupManager::Instance()->OpenPopup("TopPlayers");
}

void MultiplayerMenuController::OnSettingsButton() {
    PopupManager::Instance()->OpenPopup("Settings");
}

void MultiplayerMenuController::OnTimetrialButton() {
    OpenIfReached("TIME_TRIAL", Shared::sharedData().Rank.TimeTrial, "TITLE_TIME_TRIAL");
}

void MultiplayerMenuController::OnTeamsButton() {
    OpenIfReached("CLAN_OPEN", User::Me()->HasClan() ? 0 : Shared::sharedData().Rank.Teams, "TITLE_TEAMS");
}
