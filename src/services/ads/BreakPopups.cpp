#include "services/ads/BreakPopups.h"

#include "backend/config/RemoteConfigManager.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "services/ads/AdManager.h"
#include "services/store/Purchaser.h"
#include "ui/popups/PopupManager.h"

#include <cmath>

namespace {

void StoreDeclines(int inARow) {
    Settings::Set(AdManager::RewardedInterstitialSkipPrefKey, inARow);
    Settings::Save();
}

void ClaimIfEarned(bool isEarned) {
    if (!isEarned)
        return;
    StoreDeclines(0);
    AdManager::Instance()->GetRewardedInterstitialChest(false);
}

} // namespace

void RewardedInterstitialPopupHelper::Describe(Description<RewardedInterstitialPopupHelper>& d) {
    d.Field("timer", &RewardedInterstitialPopupHelper::timer, Mark::Required);
    d.Field("timerRing", &RewardedInterstitialPopupHelper::timerRing, Mark::Required);
    d.Field("words", &RewardedInterstitialPopupHelper::words, Mark::Required);
    d.Field("prize", &RewardedInterstitialPopupHelper::prize, Mark::Required);
    d.Field("chestSprite", &RewardedInterstitialPopupHelper::chestSprite, Mark::Required);
    d.Field("coinSprite", &RewardedInterstitialPopupHelper::coinSprite, Mark::Required);
    d.Method("DeclineRewardedInterstitial", &RewardedInterstitialPopupHelper::DeclineRewardedInterstitial);
    d.Method("SkipToRewardedVideo", &RewardedInterstitialPopupHelper::SkipToRewardedVideo);
    d.Method("ShowNoAds", &RewardedInterstitialPopupHelper::ShowNoAds);
}

void RewardedInterstitialPopupHelper::OnEnable() {
    const bool bringsCoins = ChestSlotManager::AreSlotsFull();
    words->SetKey(bringsCoins ? "AD_BREAK_COINS" : "AD_BREAK_OFFER");
    prize->SetSprite(bringsCoins ? coinSprite : chestSprite);
    Start(DisplayTimerAndShowAd());
}

Routine RewardedInterstitialPopupHelper::DisplayTimerAndShowAd() {
    // The last second belongs to a zero.
    const auto length =
        static_cast<float>(RemoteConfigManager::Instance()->GetRewardedInterstitialStartTimerValue() + 1);
    for (float left = length; left > 0; left -= Time::Delta()) {
        timer->SetText(std::to_string(static_cast<int>(std::ceil(left)) - 1));
        timerRing->SetFill(left / length);
        co_await NextFrame();
    }
    // Whoever declines in the last moment sees it fade, and nothing more.
    if (PopupManager::Instance()->CurrentOpenPopup() != Get<PopupController>())
        co_return;
    Close();
    AdManager::Instance()->ShowRewardedInterstitialAd(ClaimIfEarned);
}

/// At once, so that nothing which comes next is closed in its place.
void RewardedInterstitialPopupHelper::Close() {
    PopupManager::Instance()->ClosePopup(true);
}

void RewardedInterstitialPopupHelper::DeclineRewardedInterstitial() {
    StoreDeclines(Settings::Int(AdManager::RewardedInterstitialSkipPrefKey) + 1);
    OnRewardedInterstitialAdDeclined.Raise();
    PopupManager::Instance()->ClosePopup();
}

void RewardedInterstitialPopupHelper::SkipToRewardedVideo() {
    Close();
    AdManager& ads = *AdManager::Instance();
    if (!ads.IsRewardedAdAvailable())
        return ads.ShowRewardedInterstitialAd(ClaimIfEarned);
    RewardedAdController::RewardedVideoPlacementIfAny = "rewarded_interstitial_popup";
    ads.ShowRewardedAd(ClaimIfEarned, "rewardedInterstitialRewardChest");
}

void RewardedInterstitialPopupHelper::ShowNoAds() {
    DeclineRewardedInterstitial();
    PopupManager::Instance()->OpenPopup("NoAdsPopup");
}

Routine InterstitialPopupHelper::ShowAd() {
    constexpr float announcementTime = 1.5f;
    co_await Seconds(announcementTime);
    if (PopupManager::Instance()->CurrentOpenPopup() != Get<PopupController>())
        co_return;
    InterstitialAdController::InterstitialPlacementIfAny = "interstitial_popup";
    AdManager::Instance()->ShowInterstitialAd([popup = Get<PopupController>()] {
        if (PopupManager::Instance()->CurrentOpenPopup() == popup)
            PopupManager::Instance()->ClosePopup();
    });
}

void NoAdsPopupHelper::Describe(Description<NoAdsPopupHelper>& d) {
    d.Field("priceText", &NoAdsPopupHelper::priceText, Mark::Required);
    d.Method("BuyProduct", &NoAdsPopupHelper::BuyProduct);
}

void NoAdsPopupHelper::OnEnable() {
    priceText->SetText(Purchaser::GetLocalPrice(std::string(Purchaser::NoAdsProductId)));
}

void NoAdsPopupHelper::BuyProduct() {
    PopupManager::Instance()->ClosePopup(true);
    Purchaser::Instance()->BuyProductID(std::string(Purchaser::NoAdsProductId));
}
