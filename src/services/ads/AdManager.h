#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/time/DateTime.h"
#include "services/ads/AdController.h"

/// The one way to advertisements. It keeps one of each format ready while the player is in the menu, claims what those
/// that are watched to their end bring, and decides when a commercial break is due.
class AdManager : public SingletonBehaviour<AdManager>,
                  public InterstitialAdEvents,
                  public RewardedAdEvents,
                  public RewardedInterstitialAdEvents {
public:
    using AdType = AdFormat;

    /// How many plain breaks were shown since the last one with a reward was offered, and how many of those the player
    /// has declined in a row.
    static constexpr std::string_view RegularInterstitialStreakPrefKey = "interstitial-regular-streak";
    static constexpr std::string_view RewardedInterstitialSkipPrefKey = "rewarded-skip-streak";

    /// The service has started. Tells how many milliseconds it took.
    static inline Event<int> OnMediationSdkInitialized;
    static inline Event<AdService::Adapter> OnAdAdapterInitialized;

    /// The player has bought them off, or has the season pass.
    static bool IsEligibleToRemoveAllAds();
    /// Whoever has bought anything is left alone between races.
    static bool IsEligibleToRemoveInterstitialAds();
    static bool AreBreaksRemoved() { return IsEligibleToRemoveAllAds() || IsEligibleToRemoveInterstitialAds(); }
    /// Whether they may be chosen to suit the player.
    static bool HasConsent();
    static std::string GetAdUnitID(AdType type);

    void OnAwake() override;
    void OnStart() override;
    void OnLateFrame() override;

    bool IsInterstitialAdAvailable() const { return interstitial.IsAdLoaded(); }
    bool IsRewardedAdAvailable() const { return rewarded.IsAdLoaded() && !VideoRequestActive(); }
    bool IsRewardedInterstitialAdAvailable() const { return rewardedInterstitial.IsAdLoaded(); }
    /// One can be watched, or the reward comes without one.
    static bool CanEarnReward();
    bool IsOpeningAd() const;
    bool IsPlayingAd() const;
    /// What an advertisement has earned is being claimed. Until it has come there is no other one, or two would be
    /// watched for the same.
    static bool VideoRequestActive();

    /// `onEnd` is told whether the reward was earned: only when it was watched to its end.
    void ShowRewardedAd(AdController::Answer onEnd, const std::string& rewardName) {
        rewarded.ShowRewardedAd(std::move(onEnd), rewardName);
    }
    void ShowInterstitialAd(Function<void()> onEnd) { interstitial.ShowInterstitialAd(std::move(onEnd)); }
    void ShowRewardedInterstitialAd(AdController::Answer onEnd) {
        rewardedInterstitial.ShowRewardedInterstitialAd(std::move(onEnd));
    }
    /// Claims the chest of a shop item that an advertisement pays for.
    void GetVideoChest(const std::string& videoChestName);
    /// Claims what a break has earned: a chest for the slots, or coins when those are full. With `forceShowTooltip` the
    /// player is told why it comes.
    void GetRewardedInterstitialChest(bool forceShowTooltip);

    // Commercial breaks.
    /// A race gives leave for one break. It holds until a menu from which one races has a quiet moment.
    static void SetCanShowInterstitialAd(bool canShow) { canShowInterstitialAd = canShow; }
    static int GetRacesSinceInterstitial();
    static void SetRacesSinceInterstitial(int races);
    static bool EnoughRacesSinceInterstitial();
    /// The time in the background doesn't bring the next break nearer.
    void HandleForegrounding(double minutesPassed);
    /// Who declines breaks with a reward gets some without one, and then is asked again.
    static bool HaveNotSkippedRI();

private:
    /// Keeps one format ready.
    struct Supply {
        AdController& controller;
        float period = 0;
        float waited = 0;
    };

    Routine Begin();
    void SetConsent(bool allowPersonalizedAds);
    void Replenish(Supply& supply);
    static void TellAboutReward(bool isExtra, bool areSlotsFull);

    void HandleRaceEnd();
    Routine ConsiderBreak(std::string menuState);
    static bool MayBreakBringReward();
    bool IsBreakDue() const;
    void OfferBreak();
    static void CountPlainBreak();

    static inline bool canShowInterstitialAd = false;

    RewardedAdController rewarded;
    InterstitialAdController interstitial;
    RewardedInterstitialAdController rewardedInterstitial;
    /// The first rewarded one is wanted at once.
    Supply rewardedSupply{rewarded, 10, 10};
    Supply interstitialSupply{interstitial, 30};
    Supply rewardedInterstitialSupply{rewardedInterstitial, 30};

    bool isInitialized = false;

    DateTime lastInterstitialAdDisplayed;
    /// Lost league races in a row in this run.
    int sessionRaceLoseStreak = 0;
};
