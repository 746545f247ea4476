#include "services/ads/AdManager.h"

#include "backend/config/RemoteConfigManager.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "race/core/GameManager.h"
#include "race/results/ResultsController.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

// When a commercial break is due between races, and of which kind it is.

namespace {

constexpr std::string_view racesKey = "interstitial-race-counter";
constexpr const char* raceMenus[] = {Menus::home, Menus::careerLevels, Menus::timeTrial};

void Store(std::string_view key, int value) {
    Settings::Set(key, value);
    Settings::Save();
}

} // namespace

int AdManager::GetRacesSinceInterstitial() {
    return Settings::Int(racesKey);
}

void AdManager::SetRacesSinceInterstitial(int races) {
    Store(racesKey, races);
}

bool AdManager::EnoughRacesSinceInterstitial() {
    return GetRacesSinceInterstitial() >= RemoteConfigManager::Instance()->GetInterstitialRacesRequired();
}

void AdManager::HandleForegrounding(double minutesPassed) {
    lastInterstitialAdDisplayed = lastInterstitialAdDisplayed.AddSeconds(minutesPassed * 60);
}

void AdManager::HandleRaceEnd() {
    constexpr int lastGoodPlace = 3;
    SetRacesSinceInterstitial(GetRacesSinceInterstitial() + 1);
    if (GameManager::gameType != GameType::MULTIPLAYER || CustomRaceHelper::IsCustomRace)
        return;
    const bool isLost = ResultsController::GetLatestPlayerPlacement() > lastGoodPlace;
    sessionRaceLoseStreak = isLost ? sessionRaceLoseStreak + 1 : 0;
}

/// What else the screen brings up begins within that time.
Routine AdManager::ConsiderBreak(std::string menuState) {
    constexpr float settlingTime = 1;
    if (!isInitialized || !canShowInterstitialAd || std::ranges::count(raceMenus, menuState) == 0)
        co_return;
    co_await Seconds(settlingTime);
    // Nearly every league race brings trophies or tokens.
    co_await Until([] { return !AreRewardsFlying(); });
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    if (!canShowInterstitialAd || !menu || menu->CurrentMenuState() != menuState || !IsMenuQuiet())
        co_return;
    canShowInterstitialAd = false;
    if (IsBreakDue())
        OfferBreak();
}

bool AdManager::MayBreakBringReward() {
    return Shared::sharedData().AdSettings.UseRewardedInterstitials &&
           User::Me()->GetBalance("rewardedInterstitialToken") > 0 && !VideoRequestActive();
}

bool AdManager::IsBreakDue() const {
    constexpr int mostLostRaces = 3;
    const RemoteConfigManager& config = *RemoteConfigManager::Instance();
    const bool hasReward = MayBreakBringReward() && IsRewardedInterstitialAdAvailable();
    if (User::Me()->SkillRating < config.GetInterstitialAdsMinRank() ||
        !(AreBreaksRemoved() || hasReward || IsInterstitialAdAvailable()))
        return false;
    const int delay = hasReward ? config.GetRewardedInterstitialDelaySeconds() : config.GetInterstitialDelaySeconds();
    const bool isTime = (Time::UtcNow() - lastInterstitialAdDisplayed).TotalSeconds() >= delay;
    return (isTime && EnoughRacesSinceInterstitial()) || sessionRaceLoseStreak >= mostLostRaces;
}

void AdManager::OfferBreak() {
    Log::Info("Attempting to show commercial break");
    lastInterstitialAdDisplayed = Time::UtcNow();
    sessionRaceLoseStreak = 0;
    SetRacesSinceInterstitial(0);
    if (AreBreaksRemoved()) {
        if (MayBreakBringReward())
            GetRewardedInterstitialChest(true);
    } else if (MayBreakBringReward() && IsRewardedInterstitialAdAvailable() && HaveNotSkippedRI()) {
        Store(RegularInterstitialStreakPrefKey, 0);
        PopupManager::Instance()->OpenPopup("RewardedInterstitialPopup");
    } else if (IsInterstitialAdAvailable()) {
        PopupManager::Instance()->OpenPopup("InterstitialPopup");
    } else {
        // Who keeps declining is left alone for as many breaks as there would have been plain ones.
        CountPlainBreak();
    }
}

void AdManager::CountPlainBreak() {
    Store(RegularInterstitialStreakPrefKey, Settings::Int(RegularInterstitialStreakPrefKey) + 1);
}

bool AdManager::HaveNotSkippedRI() {
    const RemoteConfigManager& config = *RemoteConfigManager::Instance();
    if (Settings::Int(RegularInterstitialStreakPrefKey) >= config.GetInterstitialsShowedToSwap())
        Store(RewardedInterstitialSkipPrefKey, 0);
    return Settings::Int(RewardedInterstitialSkipPrefKey) < config.GetRIMaxSkips();
}
