/*
 * Takes one ad at a time from request to close, and turns its steps into log lines, events,
 * attribution reports and one final answer. RequestLoad subscribes OnStep to a fresh ad; OnStep
 * updates the state, has Tell pass the step on, and after the ad's end drops it and calls the
 * answer given to Show. The controllers for the three formats supply their events, decide when to
 * answer without showing anything, and wrap the caller's callback.
 */
#include "services/ads/AdController.h"

#include "economy/chests/ChestManager.h"
#include "economy/claims/EconomyCall.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "services/ads/AdManager.h"
#include "services/platform/InstallAttribution.h"
#include "services/platform/Services.h"
#include "ui/popups/PopupManager.h"

namespace {

// Whole-number arithmetic keeps all six decimals: 12,345 micros become `0.012345`, and 1,500,000
// become `1.500000`.
std::string RevenueText(std::int64_t micros) {
    return fmt::format("{}.{:06}", micros / 1'000'000, micros % 1'000'000);
}

void ReportWatched(const std::string& kind) {
    Services::installAttribution->SendEvent("ad_watched", {{"ad_type", kind}, {"af_quantity", "1"}});
}

std::string_view NameOf(AdFormat format) {
    // The format's value is the index, so the names must stand in the order of AdFormat.
    constexpr std::string_view names[] = {"Interstitial", "Rewarded", "Rewarded interstitial"};
    return names[static_cast<std::size_t>(format)];
}

void LogStep(AdFormat format, AdStep step, const AdReport& ad) {
    const auto note = [&](std::string_view words) { Log::Info(fmt::format("{} ad {}", NameOf(format), words)); };
    const std::string error = fmt::format("{} / {}", ad.details.errorCode, ad.details.message);
    switch (step) {
    case AdStep::Loaded:
        return note("loaded with adapter: " + ad.adapter);
    case AdStep::Started:
        return note("opened.");
    case AdStep::EarnedReward:
        return note("user earned reward.");
    case AdStep::Closed:
        return note("closed.");
    case AdStep::FailedToLoad:
        return note("failed to load: " + error);
    case AdStep::FailedToShow:
        return note("failed to show: " + error);
    // Steps without a line of their own end here, such as Requested, for which RequestLoad writes
    // its own line.
    default:
        return;
    }
}

/// No error for the log: advertisements come and go.
void SayThereIsNone() {
    PopupManager::Instance()->TextPopup(Texts::Of("ERRORPOPUP_CONTENT_VIDEO_NOT_AVAILABLE"),
                                        Texts::Of("POPUP_TITLE_ERROR"));
}

} // namespace

void AdController::RequestLoad() {
    // An ad that is opening or playing still owes its caller an answer, so it isn't replaced. One
    // that is loading or loaded is.
    if (IsOpeningAd() || IsPlayingAd())
        return;
    Drop();
    const std::shared_ptr<FullScreenAd> fresh = Services::ads->Create(format, AdManager::GetAdUnitID(format));
    if (!fresh)
        return Log::Warning("There is no advertisement to load");
    // The ad, state and start time are set before the first Tell and before Load, since Tell reads
    // the ad and a quick failure is timed from `loadStart`. The local pointer keeps the ad alive
    // if such a failure drops it during Load.
    ad = fresh;
    ad->stepped.Add([this](AdStep step, const AdDetails& details) { OnStep(step, details); });
    state = State::Loading;
    loadStart = Time::RealNow();
    Tell(AdStep::Requested, {});
    const bool isPersonalized = AdManager::HasConsent();
    Log::Info(isPersonalized ? "Requesting a personalized ad..." : "Requesting a non-personalized ad...");
    fresh->Load(isPersonalized);
}

void AdController::Show(Function<void(End)> onEnd) {
    // All of this is set before the ad is shown, because a failure inside that call already uses
    // the answer. An earlier ad's reward must not count for this one.
    answer = std::move(onEnd);
    hasEarnedReward = false;
    state = State::Opening;
    // It may fail at once, and is let go then.
    const std::shared_ptr<FullScreenAd> shown = ad;
    shown->Show();
}

void AdController::Drop() {
    // The subscription holds a bare `this`, so it is cleared before the ad is let go; a late step
    // of a dropped ad then can't reach this controller.
    if (ad)
        ad->stepped.Clear();
    ad = nullptr;
    state = State::Empty;
}

void AdController::OnStep(AdStep step, const AdDetails& details) {
    // The reward is remembered until the ad closes: EarnedReward and then Closed give Watched,
    // while Closed alone gives ClosedEarly.
    hasEarnedReward |= step == AdStep::EarnedReward;
    if (step == AdStep::Loaded)
        state = State::Loaded;
    else if (step == AdStep::Started)
        state = State::Playing;
    // Listeners are told before any Drop, as Tell still needs the ad for its response.
    Tell(step, details);
    if (step == AdStep::FailedToLoad)
        Drop();
    if (step != AdStep::Closed && step != AdStep::FailedToShow)
        return;
    // The ad is dropped before the answer runs, so the callback can already request the next one
    // without losing it here.
    Drop();
    const End end = step == AdStep::FailedToShow ? End::Failed : hasEarnedReward ? End::Watched : End::ClosedEarly;
    // Emptied before it is called, the answer can't run twice, and a Show from within the callback
    // can store its own.
    std::exchange(answer, nullptr)(end);
}

void AdController::Tell(AdStep step, const AdDetails& details) const {
    // An ad may have no response yet, for example when it has only been requested; the adapter is
    // then called unknown.
    const FullScreenAd::Response response =
        ad->GetResponse().value_or(FullScreenAd::Response{.adapter = "unknown", .id = ""});
    // Only the two steps that end a load carry a delay: 1.25 seconds since the request become
    // 1250.
    const int delay = step == AdStep::Loaded || step == AdStep::FailedToLoad
                          ? static_cast<int>((Time::RealNow() - loadStart) * 1000)
                          : 0;
    // `placement` refers to the format's static string, so the report has the value at this
    // moment, not the one at construction.
    const AdReport report{response.adapter, AdManager::GetAdUnitID(format), placement, response.id, delay, details};
    LogStep(format, step, report);
    if (step == AdStep::Paid)
        Services::installAttribution->SendEvent("ad_revenue", {{"af_revenue", RevenueText(details.micros)},
                                                               {"af_currency", details.currency},
                                                               {"precision", details.precision},
                                                               {"adunitid", report.adUnit},
                                                               {"network", report.adapter}});
    // A step that the format has no event for is still logged, but raises nothing.
    if (const auto listener = listeners.find(step); listener != listeners.end())
        listener->second->Raise(report);
}

// Each step is tied to one of the static events from RewardedAdEvents. The base keeps a reference
// to the placement string, so it sees what callers assign later.
RewardedAdController::RewardedAdController()
    : AdController(AdFormat::REWARDED, RewardedVideoPlacementIfAny,
                   {{AdStep::Requested, &OnRewardedAdRequested},
                    {AdStep::Loaded, &OnRewardedAdLoaded},
                    {AdStep::FailedToLoad, &OnRewardedAdFailedToLoad},
                    {AdStep::Started, &OnRewardedAdStarted},
                    {AdStep::Impression, &OnRewardedAdImpression},
                    {AdStep::Paid, &OnRewardedAdPaid},
                    {AdStep::EarnedReward, &OnRewardedAdEarnedReward},
                    {AdStep::FailedToShow, &OnRewardedAdFailedToShow},
                    {AdStep::Closed, &OnRewardedAdClosed}}) {}

void RewardedAdController::ShowRewardedAd(Answer onEnd, const std::string& rewardName) {
    // This comes first: a player without ads gets the reward even while another claim is running
    // or no ad is loaded.
    if (AdManager::IsEligibleToRemoveAllAds()) {
        OnRewardedAdRemoved.Raise();
        return onEnd(true);
    }
    // As long as something else is being claimed, nobody could claim what this would bring.
    const bool mustWait = AdManager::VideoRequestActive() || ChestManager::GetChestClaimingStatus();
    // Waiting outranks a missing ad: if both apply, the player is asked to wait. Either way the
    // caller has its false before the popup is requested.
    if (mustWait || !IsAdLoaded()) {
        onEnd(false);
        return mustWait ? EconomyCall::AskToWait() : SayThereIsNone();
    }
    // The caller's callback runs first, so listeners hear of the completion after it. An ad closed
    // early gives false with no popup; a failed one gives false and the popup.
    Show([onEnd = std::move(onEnd), rewardName](End end) {
        onEnd(end == End::Watched);
        if (end == End::Failed)
            SayThereIsNone();
        if (end != End::Watched)
            return;
        OnRewardedAdCompletionHandled.Raise(rewardName);
        ReportWatched("rewarded");
    });
}

// EarnedReward has no entry here, as this format brings no reward.
InterstitialAdController::InterstitialAdController()
    : AdController(AdFormat::INTERSTITIAL, InterstitialPlacementIfAny,
                   {{AdStep::Requested, &OnInterstitialAdRequested},
                    {AdStep::Loaded, &OnInterstitialAdLoaded},
                    {AdStep::FailedToLoad, &OnInterstitialAdFailedToLoad},
                    {AdStep::Started, &OnInterstitialAdStarted},
                    {AdStep::Impression, &OnInterstitialAdImpression},
                    {AdStep::Paid, &OnInterstitialAdPaid},
                    {AdStep::FailedToShow, &OnInterstitialAdFailedToShow},
                    {AdStep::Closed, &OnInterstitialAdClosed}}) {}

// The caller goes on in every case: at once without an ad or breaks, otherwise when the ad has
// closed or failed.
void InterstitialAdController::ShowInterstitialAd(Function<void()> onEnd) {
    if (!IsAdLoaded() || AdManager::AreBreaksRemoved())
        return onEnd();
    Show([onEnd = std::move(onEnd)](End end) {
        onEnd();
        // An ordinary close arrives as ClosedEarly because no reward is earned, so everything but
        // a failure counts as completed.
        if (end == End::Failed)
            return;
        OnInterstitialAdCompletionHandled.Raise();
        ReportWatched("interstitial");
    });
}

RewardedInterstitialAdController::RewardedInterstitialAdController()
    : AdController(AdFormat::REWARDED_INTERSTITIAL, RewardedInterstitialPlacementIfAny,
                   {{AdStep::Requested, &OnRewardedInterstitialAdRequested},
                    {AdStep::Loaded, &OnRewardedInterstitialAdLoaded},
                    {AdStep::FailedToLoad, &OnRewardedInterstitialAdFailedToLoad},
                    {AdStep::Started, &OnRewardedInterstitialAdStarted},
                    {AdStep::Impression, &OnRewardedInterstitialAdImpression},
                    {AdStep::Paid, &OnRewardedInterstitialAdPaid},
                    {AdStep::EarnedReward, &OnRewardedInterstitialAdEarnedReward},
                    {AdStep::FailedToShow, &OnRewardedInterstitialAdFailedToShow},
                    {AdStep::Closed, &OnRewardedInterstitialAdClosed}}) {}

void RewardedInterstitialAdController::ShowRewardedInterstitialAd(Answer onEnd) {
    // Removed breaks give true even if no ad is loaded; otherwise a missing ad gives false,
    // without the popup that ShowRewardedAd has.
    if (!IsAdLoaded() || AdManager::AreBreaksRemoved())
        return onEnd(AdManager::AreBreaksRemoved());
    Show([onEnd = std::move(onEnd)](End end) {
        onEnd(end == End::Watched);
        // Closing early and failing look the same to the caller, and neither is reported as a
        // completion.
        if (end != End::Watched)
            return;
        OnRewardedInterstitialAdCompletionHandled.Raise();
        ReportWatched("rewarded_interstitial");
    });
}
