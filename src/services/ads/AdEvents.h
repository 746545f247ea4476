#pragma once

#include "services/platform/AdService.h"

/// One step in the life of an advertisement, as listeners are told. What has no meaning for the step is empty.
struct AdReport {
    std::string adapter, adUnit, placement, responseId;
    /// From the request until it has loaded or failed to.
    int loadDelayMs = 0;
    AdDetails details;
};

using AdEvent = Event<const AdReport&>;

// `AdManager` and the format's controller have these in common.

struct InterstitialAdEvents {
    static inline AdEvent OnInterstitialAdRequested, OnInterstitialAdLoaded, OnInterstitialAdFailedToLoad,
        OnInterstitialAdStarted, OnInterstitialAdImpression, OnInterstitialAdPaid, OnInterstitialAdFailedToShow,
        OnInterstitialAdClosed;
    static inline Event<> OnInterstitialAdCompletionHandled;
};

struct RewardedAdEvents {
    static inline AdEvent OnRewardedAdRequested, OnRewardedAdLoaded, OnRewardedAdFailedToLoad, OnRewardedAdStarted,
        OnRewardedAdImpression, OnRewardedAdPaid, OnRewardedAdEarnedReward, OnRewardedAdFailedToShow,
        OnRewardedAdClosed;
    /// A reward was given without an advertisement, to somebody who has none any more.
    static inline Event<> OnRewardedAdRemoved;
    /// One was watched to its end, and what it was for has been given. Tells the reward's name.
    static inline Event<std::string> OnRewardedAdCompletionHandled;
};

struct RewardedInterstitialAdEvents {
    static inline AdEvent OnRewardedInterstitialAdRequested, OnRewardedInterstitialAdLoaded,
        OnRewardedInterstitialAdFailedToLoad, OnRewardedInterstitialAdStarted, OnRewardedInterstitialAdImpression,
        OnRewardedInterstitialAdPaid, OnRewardedInterstitialAdEarnedReward, OnRewardedInterstitialAdFailedToShow,
        OnRewardedInterstitialAdClosed;
    static inline Event<> OnRewardedInterstitialAdCompletionHandled;
};
