#include "engine/base/Strings.h"
#include "services/ads/AdManager.h"
#include "services/ads/BreakPopups.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/consent/PersonalizedAdsPopupHelper.h"

#include <algorithm>

namespace {

struct AdFact {
    std::string_view key;
    Json (*value)(const AdReport& ad);
};

constexpr AdFact adFacts[] = {
    {"adapter", [](const AdReport& ad) { return Json(ad.adapter); }},
    {"ad_unit", [](const AdReport& ad) { return Json(ad.adUnit); }},
    {"placement", [](const AdReport& ad) { return Json(ad.placement); }},
    {"response_id", [](const AdReport& ad) { return Json(ad.responseId); }},
    {"load_delay_ms", [](const AdReport& ad) { return Json(ad.loadDelayMs); }},
    {"value", [](const AdReport& ad) { return Json(double(ad.details.micros) / 1e6); }},
    {"valuemicros", [](const AdReport& ad) { return Json(double(ad.details.micros) / 1e6); }},
    {"currency", [](const AdReport& ad) { return Json(ad.details.currency); }},
    {"precision", [](const AdReport& ad) { return Json(ad.details.precision); }},
    {"error_code", [](const AdReport& ad) { return Json(ad.details.errorCode); }},
    {"domain", [](const AdReport& ad) { return Json(ad.details.domain); }},
    {"cause", [](const AdReport& ad) { return Json(ad.details.cause); }},
    {"message", [](const AdReport& ad) { return Json(ad.details.message); }},
};

/// What happens to an advertisement, from its request on.
struct AdStage {
    const char* event;
    AdEvent* trigger;
    /// Of `adFacts`, in the order in which they are sent.
    std::string_view keys;
};

// clang-format off
constexpr AdStage adStages[] = {
    {"ads_interstitial_requested", &AdManager::OnInterstitialAdRequested, "ad_unit placement"},
    {"ads_interstitial_loaded", &AdManager::OnInterstitialAdLoaded, "adapter load_delay_ms ad_unit placement response_id"},
    {"ads_interstitial_started", &AdManager::OnInterstitialAdStarted, "adapter placement ad_unit response_id"},
    {"ads_interstitial_impression", &AdManager::OnInterstitialAdImpression, "adapter placement ad_unit response_id"},
    {"ads_interstitial_closed", &AdManager::OnInterstitialAdClosed, "adapter ad_unit placement response_id"},
    {"ads_interstitial_paid", &AdManager::OnInterstitialAdPaid, "adapter ad_unit placement response_id value currency precision"},
    {"ads_interstitial_failed_load", &AdManager::OnInterstitialAdFailedToLoad, "adapter load_delay_ms placement domain cause error_code message response_id ad_unit"},
    {"ads_interstitial_failed_show", &AdManager::OnInterstitialAdFailedToShow, "adapter placement error_code domain message response_id ad_unit"},
    {"ads_rewarded_video_requested", &AdManager::OnRewardedAdRequested, "ad_unit placement"},
    {"ads_rewarded_video_loaded", &AdManager::OnRewardedAdLoaded, "adapter load_delay_ms ad_unit placement response_id"},
    {"ads_rewarded_video_started", &AdManager::OnRewardedAdStarted, "adapter ad_unit placement response_id"},
    {"ads_rewarded_video_impression", &AdManager::OnRewardedAdImpression, "adapter ad_unit placement response_id"},
    {"ads_rewarded_video_closed", &AdManager::OnRewardedAdClosed, "adapter ad_unit placement response_id"},
    {"ads_rewarded_video_earned_reward", &AdManager::OnRewardedAdEarnedReward, "adapter ad_unit placement response_id"},
    {"ads_rewarded_video_paid", &AdManager::OnRewardedAdPaid, "adapter ad_unit placement response_id value currency precision valuemicros"},
    {"ads_rewarded_video_failed_load", &AdManager::OnRewardedAdFailedToLoad, "adapter placement load_delay_ms error_code domain cause message response_id ad_unit"},
    {"ads_rewarded_video_failed_show", &AdManager::OnRewardedAdFailedToShow, "adapter placement error_code domain message response_id ad_unit"},
    {"ads_rewarded_interstitial_requested", &AdManager::OnRewardedInterstitialAdRequested, "ad_unit placement"},
    {"ads_rewarded_interstitial_loaded", &AdManager::OnRewardedInterstitialAdLoaded, "adapter placement load_delay_ms ad_unit response_id"},
    {"ads_rewarded_interstitial_started", &AdManager::OnRewardedInterstitialAdStarted, "adapter ad_unit placement response_id"},
    {"ads_rewarded_interstitial_impression", &AdManager::OnRewardedInterstitialAdImpression, "adapter ad_unit placement response_id"},
    {"ads_rewarded_interstitial_closed", &AdManager::OnRewardedInterstitialAdClosed, "adapter ad_unit response_id placement"},
    {"ads_rewarded_interstitial_earned_reward", &AdManager::OnRewardedInterstitialAdEarnedReward, "adapter ad_unit placement response_id"},
    {"ads_rewarded_interstitial_paid", &AdManager::OnRewardedInterstitialAdPaid, "adapter ad_unit placement response_id value currency precision"},
    {"ads_rewarded_interstitial_failed_load", &AdManager::OnRewardedInterstitialAdFailedToLoad, "adapter placement load_delay_ms error_code domain message response_id ad_unit"},
    {"ads_rewarded_interstitial_failed_show", &AdManager::OnRewardedInterstitialAdFailedToShow, "adapter placement error_code domain message response_id ad_unit"},
};
// clang-format on

} // namespace

void AnalyticsManager::ReportAds() {
    for (const AdStage& stage : adStages)
        When(*stage.trigger, [&stage](const AdReport& ad) {
            Json parameters = Json::Object();
            for (const std::string_view key : Split(stage.keys, ' '))
                parameters.Set(key, std::ranges::find(adFacts, key, &AdFact::key)->value(ad));
            LogEvent(stage.event, parameters);
        });
    Report(AdManager::OnInterstitialAdCompletionHandled, "ads_interstitial_completed");
    Report(AdManager::OnRewardedAdCompletionHandled, "ads_rewarded_video_completed",
           {"video_id", "total_time_played_s"});
    Report(AdManager::OnRewardedInterstitialAdCompletionHandled, "ads_rewarded_interstitial_completed");
    Report(RewardedInterstitialPopupHelper::OnRewardedInterstitialAdDeclined, "ads_rewarded_interstitial_declined");

    Report(AdManager::OnMediationSdkInitialized, "ads_mediation_sdk_init", {"init_delay_ms"});
    When(AdManager::OnAdAdapterInitialized, [](const AdService::Adapter& adapter) {
        LogEvent("ads_ad_adapter_init", Json::Object({{"adapter", adapter.name},
                                                      {"latency_ms", adapter.latencyMs},
                                                      {"status", adapter.isReady ? "Ready" : "NotReady"},
                                                      {"description", adapter.description}}));
    });
    Report(PersonalizedAdsPopupHelper::OnPersonalizedAdsSuggested, "ads_personalization_suggest");
    const std::pair<Event<>*, const char*> answers[] = {{&PersonalizedAdsPopupHelper::OnPersonalizedAdsAccepted, "yes"},
                                                        {&PersonalizedAdsPopupHelper::OnPersonalizedAdsDeclined, "no"}};
    for (const auto& [trigger, consent] : answers)
        When(*trigger, [consent] { LogEvent("ads_personalization_change", Json::Object({{"consent", consent}})); });
}
