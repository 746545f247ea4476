#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/documents/Json.h"

/// Fetches the operators' remote values once a run: the pacing of ads, and the player's place in the running tests.
/// Each has a built-in value for when the service has none, or none that makes sense.
class RemoteConfigManager : public SingletonBehaviour<RemoteConfigManager> {
public:
    void OnAwake() override;
    Routine FetchDataAsync();

    /// Empty, and an error in the log, for a key that the service doesn't hold.
    std::string GetValue(std::string_view key) const;
    std::optional<Json> GetArray(std::string_view key) const;

    int GetInterstitialDelaySeconds() const;
    int GetInterstitialAdsMinRank() const { return PositiveOr("interstitialAdsMinRank", 150); }
    int GetInterstitialRacesRequired() const { return PositiveOr("interstitialRacesRequired", 2); }
    int GetRewardedInterstitialDelaySeconds() const;
    int GetRIMaxSkips() const { return PositiveOr("rewardedInterstitialSkipsUntilSwap", 2); }
    int GetInterstitialsShowedToSwap() const { return PositiveOr("interstitialsShowedUntilSwap", 2); }
    int GetRewardedInterstitialStartTimerValue() const { return PositiveOr("rewardedInterstitialStartTimerValue", 5); }

    std::string GetTestName() const { return TextOr("testName", "None"); }
    std::string GetEconomyTestSegmentName() const { return TextOr("economyTestSegmentName", "Normal"); }
    std::string GetOfferTestSegmentName() const { return TextOr("offerTestSegmentName", "Normal"); }

private:
    static int PositiveOr(std::string_view key, int fallback);
    static std::string TextOr(std::string_view key, std::string fallback);
};
