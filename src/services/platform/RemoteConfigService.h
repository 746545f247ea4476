#pragma once

#include "engine/time/DateTime.h"
#include "engine/time/Routine.h"

#include <map>
#include <string>

/// Values that the operators can change without a new build. Fetched ones count once they are activated.
class RemoteConfigService {
public:
    using Values = std::map<std::string, std::string, std::less<>>;

    struct FetchInfo {
        enum class Status { Success, Pending, Throttled, Error };

        Status status = Status::Pending;
        /// When the values were fetched, or until when fetches are throttled.
        DateTime time;
    };

    virtual ~RemoteConfigService() = default;

    virtual void SetDefaults(Values values) = 0;
    /// Values that are younger than `cacheExpiry` are not asked for again.
    virtual RoutineOf<FetchInfo> Fetch(TimeSpan cacheExpiry) = 0;
    virtual void Activate() = 0;
    /// The active value, else the default; nothing for an unknown key.
    virtual std::optional<std::string> Value(std::string_view key) const = 0;
};
