#pragma once

#include "engine/base/Event.h"
#include "engine/time/Routine.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

enum class AdFormat { INTERSTITIAL, REWARDED, REWARDED_INTERSTITIAL };

/// The life of an advertisement, in the usual order. A load ends with one of the next two, a showing with one of the
/// last two. `EarnedReward` comes only for a rewarded format that was watched to its end.
enum class AdStep { Requested, Loaded, FailedToLoad, Started, Impression, Paid, EarnedReward, FailedToShow, Closed };

/// What a step may tell about itself.
struct AdDetails {
    int errorCode = 0;
    std::string domain, message;
    /// What lay behind an error, if anything is known.
    std::string cause;
    /// In millionths of the currency, which is an ISO code.
    std::int64_t micros = 0;
    std::string currency;
    /// "Unknown", "Estimated", "PublisherProvided" or "Precise".
    std::string precision;
};

/// One advertisement that fills the screen. It loads once and is shown once.
class FullScreenAd {
public:
    /// The network that brought it, and its answer's id.
    struct Response {
        std::string adapter, id;
    };

    /// All steps after the request, on the main thread.
    Event<AdStep, AdDetails> stepped;

    virtual ~FullScreenAd() = default;

    virtual void Load(bool isPersonalized) = 0;
    virtual void Show() = 0;
    /// Nothing before it has loaded.
    virtual std::optional<Response> GetResponse() const = 0;
};

/// Brings advertisements from several networks.
class AdService {
public:
    struct Adapter {
        std::string name;
        bool isReady = false;
        int latencyMs = 0;
        std::string description;
    };

    virtual ~AdService() = default;

    /// What became of each network. A service may never get that far.
    virtual RoutineOf<std::vector<Adapter>> Start() = 0;
    virtual std::shared_ptr<FullScreenAd> Create(AdFormat format, std::string adUnit) = 0;
    /// Passes the player's choice on to all networks.
    virtual void SetConsent(bool isAllowed) = 0;
};
