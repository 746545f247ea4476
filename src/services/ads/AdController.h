#pragma once

#include "services/ads/AdEvents.h"

#include <map>

/// Holds one advertisement of a format: loads it, shows it, and tells each step. Whoever has one shown gets exactly one
/// answer, when the screen is the game's again.
class AdController {
public:
    /// Whether the reward was earned.
    using Answer = Function<void(bool isEarned)>;

    AdController(const AdController&) = delete;
    ~AdController() { Drop(); }

    /// In place of the one that it holds, if any.
    void RequestLoad();

    bool IsLoadingAd() const { return state == State::Loading; }
    bool IsAdLoaded() const { return state == State::Loaded; }
    /// Asked for, and not on the screen yet.
    bool IsOpeningAd() const { return state == State::Opening; }
    bool IsPlayingAd() const { return state == State::Playing; }

protected:
    using Listeners = std::map<AdStep, const AdEvent*>;
    enum class End { Watched, ClosedEarly, Failed };

    /// `placement` says where in the game it is shown, as the last caller has set it.
    AdController(AdFormat format, const std::string& placement, Listeners listeners)
        : format(format), placement(placement), listeners(std::move(listeners)) {}

    /// Only for one that is loaded.
    void Show(Function<void(End)> onEnd);

private:
    enum class State { Empty, Loading, Loaded, Opening, Playing };

    void Drop();
    void OnStep(AdStep step, const AdDetails& details);
    void Tell(AdStep step, const AdDetails& details) const;

    const AdFormat format;
    const std::string& placement;
    const Listeners listeners;

    std::shared_ptr<FullScreenAd> ad;
    State state = State::Empty;
    double loadStart = 0;
    bool hasEarnedReward = false;
    Function<void(End)> answer;
};

/// Seen from its beginning to its end, it brings a reward. The player asks for it.
class RewardedAdController : public AdController, public RewardedAdEvents {
public:
    static inline std::string RewardedVideoPlacementIfAny;

    RewardedAdController();
    /// True at once for a player without advertisements. False, with an error popup, if there is none to be shown.
    void ShowRewardedAd(Answer onEnd, const std::string& rewardName);
};

/// Fills a commercial break, and brings nothing.
class InterstitialAdController : public AdController, public InterstitialAdEvents {
public:
    static inline std::string InterstitialPlacementIfAny;

    InterstitialAdController();
    /// `onEnd` also runs if there is nothing to be shown.
    void ShowInterstitialAd(Function<void()> onEnd);
};

/// Fills a commercial break, and brings a reward to those who watch it to its end.
class RewardedInterstitialAdController : public AdController, public RewardedInterstitialAdEvents {
public:
    static inline std::string RewardedInterstitialPlacementIfAny;

    RewardedInterstitialAdController();
    /// True at once for a player without breaks. False if there is none to be shown.
    void ShowRewardedInterstitialAd(Answer onEnd);
};
