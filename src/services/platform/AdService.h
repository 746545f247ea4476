#pragma once

#include "engine/base/Event.h"
#include "engine/time/Routine.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

enum class AdFormat { INTERSTITIAL, REWARDED, REWARDED_INTERSTITIAL };

struct AdError {
    int code = -1;
    std::string domain, message;
    /// What lay behind it, if anything is known.
    std::string cause;
};

struct AdPayment {
    std::int64_t micros = 0;
    /// An ISO code.
    std::string currency;
    /// "Unknown", "Estimated", "PublisherProvided" or "Precise".
    std::string precision;
};

/// One advertisement that fills the screen. It loads once and is shown once; all it tells comes on the main thread.
class FullScreenAd {
public:
    /// The network that brought it, and its answer's id.
    struct Response {
        std::string adapter, id;
    };

    Event<> loaded, opened, closed, impression;
    /// The player has watched it to its end. It comes before `closed`, and not at all if they closed it early.
    Event<> earnedReward;
    Event<AdPayment> paid;
    Event<AdError> failedToLoad, failedToShow;

    virtual ~FullScreenAd() = default;

    virtual void Load(bool isPersonalized) = 0;
    /// False again once it is shown.
    virtual bool IsLoaded() const = 0;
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
