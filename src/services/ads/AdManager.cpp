#include "services/ads/AdManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/claims/ChestClaim.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "progression/career/FtueCupController.h"
#include "progression/pass/ZestPassManager.h"
#include "race/core/LevelManager.h"
#include "services/consent/AppTrackingManager.h"
#include "services/platform/BillboardService.h"
#include "services/platform/Services.h"
#include "services/store/Purchaser.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

#include <algorithm>

bool AdManager::IsEligibleToRemoveAllAds() {
    return Purchaser::IsProductPurchased(Purchaser::NoAdsProductId) || ZestPassManager::IsZestPassActive();
}

bool AdManager::IsEligibleToRemoveInterstitialAds() {
    return Purchaser::IsAnyProductPurchased(false);
}

bool AdManager::HasConsent() {
    return AppTrackingManager::HasAuthorizedAppTracking() && Settings::Int(AppTrackingManager::personalizedAdsKey) == 1;
}

std::string AdManager::GetAdUnitID(AdType type) {
    constexpr const char* units[] = {"interstitial", "rewarded", "rewarded-interstitial"};
    const bool isTest = Shared::sharedData().Settings.UseTestAds || Backend::Instance()->serverType == ServerType::TEST;
    return fmt::format("vantor-{}{}", units[static_cast<int>(type)], isTest ? "-test" : "");
}

void AdManager::OnAwake() {
    // The first break may come a little sooner.
    constexpr double headStart = 90;
    lastInterstitialAdDisplayed = Time::UtcNow().AddSeconds(-headStart);
    AppTrackingManager::OnTrackingAcceptanceConfirmed.Add(this, [this] { SetConsent(true); });
    AppTrackingManager::OnTrackingDenialConfirmed.Add(this, [this] { SetConsent(false); });
    Purchaser::OnSuccessfulPurchase.Add(this, [](const StoreProduct& product) {
        if (product.id == Purchaser::NoAdsProductId)
            PopupManager::Instance()->TextPopup(Texts::Of("NO_ADS_TEXT"), Texts::Of("NO_ADS_TITLE"));
    });
    OnInterstitialAdPaid.Add(this, [](const AdReport&) { CountPlainBreak(); });
    GameHelper::OnGameFinished.Add(this, &AdManager::HandleRaceEnd);
    MenuStateController::OnMenuStateChanged.Add(this, [this](const std::string& id) { Start(ConsiderBreak(id)); });
    // The next one is wanted as soon as one has been watched.
    OnRewardedAdClosed.Add(this, [this](const AdReport&) { rewardedSupply.waited = rewardedSupply.period; });
}

void AdManager::OnStart() {
    Start(Begin());
}

/// A little later, so that it takes nothing from the game's own start.
Routine AdManager::Begin() {
    co_await Seconds(1);
    Services::altBillboards->Start(!HasConsent());
    const std::shared_ptr<AdService> service = Services::ads;
    const double start = Time::RealNow();
    const std::vector<AdService::Adapter> adapters = co_await service->Start();
    service->SetConsent(HasConsent());
    isInitialized = true;
    OnMediationSdkInitialized.Raise(static_cast<int>((Time::RealNow() - start) * 1000));
    for (const AdService::Adapter& adapter : adapters)
        OnAdAdapterInitialized.Raise(adapter);
}

void AdManager::SetConsent(bool allowPersonalizedAds) {
    const bool before = HasConsent();
    Settings::Set(AppTrackingManager::personalizedAdsKey, int{allowPersonalizedAds});
    Settings::Save();
    Services::ads->SetConsent(allowPersonalizedAds);
    Log::Info(fmt::format("Set personalized ads consent: {}", allowPersonalizedAds));
    if (!isInitialized || HasConsent() == before || !LevelManager::Instance()->IsMainMenu())
        return;
    // What is ready was chosen by the old answer.
    for (const Supply& supply : {interstitialSupply, rewardedSupply, rewardedInterstitialSupply})
        supply.controller.RequestLoad();
}

void AdManager::OnLateFrame() {
    if (!isInitialized || IsPlayingAd() || !LevelManager::Instance()->IsMainMenu() || IsEligibleToRemoveAllAds())
        return;
    Replenish(rewardedSupply);
    if (!FtueCupController::Instance()->IsFtueCupFinished() || IsEligibleToRemoveInterstitialAds())
        return;
    Replenish(interstitialSupply);
    Replenish(rewardedInterstitialSupply);
}

void AdManager::Replenish(Supply& supply) {
    if (supply.controller.IsLoadingAd() || supply.controller.IsAdLoaded())
        return;
    supply.waited += Time::Delta();
    if (supply.waited <= supply.period)
        return;
    supply.waited = 0;
    supply.controller.RequestLoad();
}

bool AdManager::CanEarnReward() {
    return IsEligibleToRemoveAllAds() || (Instance() && Instance()->IsRewardedAdAvailable());
}

bool AdManager::IsOpeningAd() const {
    return rewarded.IsOpeningAd() || interstitial.IsOpeningAd() || rewardedInterstitial.IsOpeningAd();
}

bool AdManager::IsPlayingAd() const {
    return rewarded.IsPlayingAd() || interstitial.IsPlayingAd() || rewardedInterstitial.IsPlayingAd();
}

bool AdManager::VideoRequestActive() {
    return Backend::Instance()->IsRewardOwed();
}

void AdManager::GetVideoChest(const std::string& videoChestName) {
    ChestClaim{.owner = this,
               .chestName = videoChestName,
               .send = [=](HttpCallback reply) { Backend::Instance()->VideoUpgrade(videoChestName, reply); },
               .errorKey = "ERRORPOPUP_CONTENT_VIDEO_ERROR"}
        .Start();
}

void AdManager::GetRewardedInterstitialChest(bool forceShowTooltip) {
    const bool areSlotsFull = ChestSlotManager::AreSlotsFull();
    EconomyCall::Send([](HttpCallback reply) { Backend::Instance()->ClaimInterstitialReward(std::move(reply)); },
                      [=](bool succeeded) {
                          if (succeeded)
                              TellAboutReward(forceShowTooltip, areSlotsFull);
                          else
                              EconomyCall::ShowError("ERRORPOPUP_CONTENT_VIDEO_ERROR");
                      });
}

void AdManager::TellAboutReward(bool isExtra, bool areSlotsFull) {
    const Ref<ToolTipManager>& toolTips = ToolTipManager::Instance();
    const std::vector<BackendReward>& rewards = User::Me()->Rewards;
    // A chest is seen dropping into its slot.
    if (!toolTips || (!isExtra && (!areSlotsFull || rewards.empty())))
        return;
    if (!areSlotsFull || rewards.empty())
        return toolTips->OpenToolTip(Texts::Of("TOOLTIP_EXTRA_CHEST_AWARDED"));
    const std::string amount =
        fmt::format(R"({} <sprite="{}" index=0>)", rewards.back().Amount, Texts::Lower(rewards.back().TypeInfo));
    toolTips->OpenToolTip(Texts::Format(Texts::Of("UI_AD_REWARD"), amount));
}
