#include "matchmaking/hub/MultiplayerMenuController.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/widgets/FlyIn.h"
#include "economy/offers/OfferController.h"
#include "economy/rewards/DailyLoginRewardManager.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Particles.h"
#include "engine/time/Time.h"
#include "matchmaking/hub/HubNotices.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/leagues/LeagueViewController.h"
#include "progression/leagues/ProfileAreaReward.h"
#include "social/profile/ProfileItem.h"
#include "startup/assets/AssetDownloadManager.h"
#include "ui/menu/FeatureLinks.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"
#include "ui/tooltips/ToolTipManager.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>

namespace {

void OpenIfReached(const std::string& menuState, int neededTrophies, std::string_view titleKey) {
    if (User::BestSkillRating() >= neededTrophies)
        MenuStateController::OpenMenu(menuState);
    else
        ToolTipManager::Instance()->OpenToolTip(
            Texts::Format(Texts::Of("TOOLTIP_REACH_TO_UNLOCK"), neededTrophies, Texts::Of(titleKey)));
}

std::string NextCupRaceCaption(const FtueCupController& firstCup) {
    const std::vector<Ref<CareerLevelDef>>& levels = firstCup.GetFtueCup()->careerLevelDefs;
    const auto passed = std::ranges::find(levels, firstCup.GetNextLevel()) - levels.begin();
    return Texts::Format(Texts::Of("HUB_FIRST_CUP_RACE"), static_cast<int>(passed) + 1,
                         static_cast<int>(levels.size()));
}

} // namespace

void MultiplayerMenuController::Describe(Description<MultiplayerMenuController>& d) {
    using Self = MultiplayerMenuController;
    d.Field("profileItem", &Self::profileItem, Mark::Required);
    d.Field("chestManager", &Self::chestManager, Mark::Required);
    d.Field("questIndicator", &Self::questIndicator, Mark::Required);
    d.Field("nextReward", &Self::nextReward, Mark::Required);
    d.Field("rewardProgress", &Self::rewardProgress, Mark::Required);
    d.Field("rewardTrophies", &Self::rewardTrophies, Mark::Required);
    d.Field("normalRoot", &Self::normalRoot, Mark::Required);
    d.Field("claimRoot", &Self::claimRoot, Mark::Required);
    d.Field("timeTrialButton", &Self::timeTrialButton, Mark::Required);
    d.Field("starterBundleButton", &Self::starterBundleButton, Mark::Required);
    d.Field("raceCaption", &Self::raceCaption, Mark::Required);
    d.Field("trophyGainEffectTweenPrefab", &Self::trophyGainEffectTweenPrefab, Mark::Required);
    d.Field("trophyGainEffectsParent", &Self::trophyGainEffectsParent, Mark::Required);
    d.Field("trophyExplosionTarget", &Self::trophyExplosionTarget, Mark::Required);
    d.Field("particle", &Self::particle, Mark::Required);
    d.Method("OnRoadButton", &Self::OnRoadButton);
    d.Method("OnQuestButton", &Self::OnQuestButton);
    d.Method("OnLeaderboardButton", &Self::OnLeaderboardButton);
    d.Method("OnSettingsButton", &Self::OnSettingsButton);
    d.Method("OnStarterBundleButton", &Self::OnStarterBundleButton);
    d.Method("OnTimetrialButton", &Self::OnTimetrialButton);
    d.Method("OnTeamsButton", &Self::OnTeamsButton);
}

void MultiplayerMenuController::OnAwake() {
    profileItem->onRatingShown.Add(this, &MultiplayerMenuController::ShowNextReward);
}

void MultiplayerMenuController::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &MultiplayerMenuController::OnBackendUpdate);
    DailyLoginRewardManager::OnStatusReceived.Add(this, &MultiplayerMenuController::OnCalendarReceived);
    Texts::changed.Add(this, &MultiplayerMenuController::ShowModes);
    Enable();
}

void MultiplayerMenuController::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &MultiplayerMenuController::OnBackendUpdate);
    DailyLoginRewardManager::OnStatusReceived.Remove(this, &MultiplayerMenuController::OnCalendarReceived);
    Texts::changed.Remove(this, &MultiplayerMenuController::ShowModes);
}

void MultiplayerMenuController::OnFrame() {
    constexpr float longestFrame = 0.5f;
    updateTimer += std::min(Time::Delta(), longestFrame);
    if (updateTimer < 1)
        return;
    updateTimer = 0;
    chestManager->InitChests();
    TeachLateChest();
}

void MultiplayerMenuController::Enable() {
    if (!IsActiveAndEnabled())
        return;
    chestManager->InitChests(!LeagueManager::Instance()->HasNewLeague, true);
    profileItem->RefreshFields();
    ShowModes();
    MenuTutorialController::nextFtueChest = 0;
    if (FtueCupController::Instance()->IsFtueCupFinished() && !AssetDownloadManager::IsDownloaded()) {
        Start(OfferDownload());
        return;
    }
    if (CheckNewLeague())
        return;

    chestLesson = MenuTutorialController::nextFtueChest = FirstChestLesson();
    notice = chestLesson == 0 ? HubNotices::ShowMostPressing : nullptr;
    Start(SpeakWhileOpen());
    if (!IsProfileUpToDate())
        return;
    Start(StartAnimations());
    OnTrophyAnimationFinished.Raise(true);
}

/// What a race has earned may come when the player is home already.
void MultiplayerMenuController::OnBackendUpdate() {
    ShowModes();
    if (IsProfileUpToDate())
        OnTrophyAnimationFinished.Raise(true);
}

bool MultiplayerMenuController::IsProfileUpToDate() const {
    return !profileItem->Refresh() && !profileItem->animating;
}

/// The calendar comes a moment after the screen, which may be about to give way to a season's end.
void MultiplayerMenuController::OnCalendarReceived() {
    Start([this]() -> Routine {
        co_await Until([] { return !MenuStateController::Instance()->IsChanging(); });
        if (!notice)
            notice = HubNotices::ShowDailyReward;
        Speak();
    });
}

// Not in the frame of the press that has led here: a popup that opens then hears the next key before it can be read.
Routine MultiplayerMenuController::SpeakWhileOpen() {
    for (;;) {
        co_await NextFrame();
        Speak();
    }
}

void MultiplayerMenuController::Speak() {
    const LeagueManager& leagues = *LeagueManager::Instance();
    const bool isCovered = PopupManager::Instance()->IsPopupActive() || TopLayer::IsOpen();
    if (isCovered)
        notice = nullptr;
    const bool isDue = notice || leagues.HasNewLeague || leagues.HasNewLevel;
    if (!isDue || isCovered || AreRewardsFlying() ||
        MenuStateController::Instance()->CurrentMenuState() != MenuStateController::defaultMenuState)
        return;
    const auto due = std::exchange(notice, nullptr);
    if (!CheckNewLeague() && due)
        due();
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
    LeagueManager& leagues = *LeagueManager::Instance();
    if (ProfileItem::ShouldAnimate())
        return false;
    // A track that comes with a league is shown by the league's screen.
    if (std::exchange(leagues.HasNewLeague, false))
        MenuStateController::OpenMenu("LEAGUE_UP");
    else if (std::exchange(leagues.HasNewLevel, false))
        MenuStateController::OpenMenu("TRACK_UNLOCKED");
    else
        return false;
    return true;
}

int MultiplayerMenuController::FirstChestLesson() const {
    // After the cup's last chest has been started, the player is on their own.
    constexpr int lastChest = 4;
    const std::optional<BackendChest> chest = ChestSlotManager::GetChestForSlot(0);
    if (!chest || !chest->Name.contains(FtueCupController::baseChestName))
        return 0;
    const int number = ParseNumber<int>(chest->Name.substr(chest->Name.size() - 1)).value_or(0);
    const ChestSlotState state = chestManager->GetSlotState(0);
    if (state == ChestSlotState::START_UNLOCK && chestManager->CanStartOpen())
        return number;
    return state == ChestSlotState::READY && number != lastChest ? MenuTutorialController::readyFtueChest : 0;
}

void MultiplayerMenuController::TeachLateChest() {
    const int lesson = chestLesson == 0 && IsMenuQuiet() ? FirstChestLesson() : 0;
    if (lesson == 0 || lesson == MenuTutorialController::readyFtueChest)
        return;
    notice = nullptr;
    chestLesson = MenuTutorialController::nextFtueChest = lesson;
    MenuTutorialController::Instance()->LeagueChestTutorial();
}

void MultiplayerMenuController::ShowModes() {
    const FtueCupController& firstCup = *FtueCupController::Instance();
    const bool isPastFirstCup = firstCup.IsFtueCupFinished();
    timeTrialButton->SetActive(isPastFirstCup);
    ShowStarterBundle();
    raceCaption->SetText(isPastFirstCup ? Texts::Of("TITLE_LEAGUE_RACE") : NextCupRaceCaption(firstCup));
}

void MultiplayerMenuController::ShowStarterBundle() {
    const OfferController& offers = *OfferController::Instance();
    starterBundleButton->SetActive(offers.CanBuyStarterBundle());
    if (const auto* bundle = FindBy(Shared::sharedData().PurchasableItems, &SharedPurchasableItem::Name,
                                    offers.GetCurrentStarterBundleProductId()))
        starterBundleButton->Find("Value")->Get<Text>()->SetText(bundle->ValueBubbleNumber + "x");
}

void MultiplayerMenuController::ShowNextReward(int trophies) {
    const SharedLeagueReward reward = LeagueManager::GetNextUnclaimedReward();
    const bool isReached = trophies >= reward.TrophyCount;
    // At the end of the road the last reward stays, although it has been claimed.
    const bool canClaim = isReached && LeagueManager::IsUnclaimed(reward);
    const int from = LeagueManager::GetPreviousRewardRank(reward.TrophyCount);
    rewardTrophies->SetText(isReached ? std::to_string(trophies) : fmt::format("{}/{}", trophies, reward.TrophyCount));
    rewardProgress->SetFill(isReached ? 1 : InverseLerp(from, reward.TrophyCount, trophies));
    nextReward->Show(reward.TrophyCount, LeagueManager::Instance()->GetLeagueRewardSprite(reward.Sprite));
    normalRoot->SetActive(!canClaim);
    claimRoot->SetActive(canClaim);
}

void MultiplayerMenuController::PlayTrophyGainAnimation(int oldTrophies, int newTrophies) {
    constexpr int mostTrophies = 10;
    constexpr int sparksForEach = 2;
    const int gain = newTrophies - oldTrophies;
    const int count = Clamp(gain / 2, 1, mostTrophies);
    const auto onArrival = [=, self = Ref(this), landed = std::make_shared<int>(0)] {
        ++*landed;
        if (self)
            self->OnTrophyLanded(oldTrophies + gain * *landed / count, *landed == count);
    };
    particle->Emit(sparksForEach * count);
    FlyIn{.icon = trophyGainEffectTweenPrefab,
          .parent = trophyGainEffectsParent,
          .from = trophyExplosionTarget->transform->Position(),
          .target = profileItem->trophyIcon->transform,
          .count = count,
          .radius = {110, 190},
          .peakScale = {2, 3.2f},
          .flight = {{Ease::InQuad, 0.8f}, {Ease::OutQuad, 0.3f}, {Ease::InBack, 0.8f}},
          .onArrival = onArrival}
        .Play();
}

void MultiplayerMenuController::OnTrophyLanded(int trophies, bool isLast) {
    profileItem->SetSkillRating(trophies);
    profileItem->ScaleIcon();
    if (!isLast)
        return;
    profileItem->animating = false;
    // More may have come during the flight.
    if (IsActiveAndEnabled() && !profileItem->Refresh())
        Start(StartAnimations());
    OnTrophyAnimationFinished.Raise(false);
}

Routine MultiplayerMenuController::StartAnimations() {
    // The quests' badge wakes after this screen.
    co_await NextFrame();
    if (questIndicator->object->ActiveInHierarchy()) {
        questIndicator->Play("QuestIndicatorStart", 0, 0.0f);
        co_await Seconds(questIndicator->Current().length);
    }
    profileItem->PlayMarkerAnimation();
}

void MultiplayerMenuController::OnRoadButton() {
    if (claimRoot->ActiveSelf())
        nextReward->GoToReward();
    else
        MenuStateController::OpenMenu(LeagueViewController::menuState);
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

void MultiplayerMenuController::OnStarterBundleButton() {
    OfferController& offers = *OfferController::Instance();
    if (offers.CanBuyStarterBundle())
        offers.ShowStarterBundlePopup();
}

void MultiplayerMenuController::OnTimetrialButton() {
    OpenIfReached(Menus::timeTrial, Shared::sharedData().Rank.TimeTrial, "TITLE_TIME_TRIAL");
}

/// Who is invited comes in, however few trophies they have.
void MultiplayerMenuController::OnTeamsButton() {
    if (!RequireFeature(FeatureToggleType::Clans))
        return;
    if (!User::Me()->ClanInvites.empty()) {
        MenuStateController::OpenMenu(Menus::clanOpen);
        PopupManager::Instance()->OpenPopup("ClanInvitesPopup");
        return;
    }
    // Somebody may have invited the player meanwhile, and the buttons then say so.
    Backend::Instance()->RefreshUser();
    OpenIfReached(Menus::clanOpen, User::Me()->HasClan() ? 0 : Shared::sharedData().Rank.Teams, "TITLE_TEAMS");
}
