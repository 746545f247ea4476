#pragma once

#include "backend/client/ServerType.h"

#include <optional>
#include <string>
#include <string_view>

/// Where the game's servers are. These are settings of a deployment: a host that nobody has set is empty.
class Hosts {
public:
    static inline std::string testHost;
    static inline std::string liveBackendHost;
    static inline int BackendPort = 5000;

    static std::string BackendHost(ServerType type);
    /// Nothing unless the text is a number from 0 to 65535.
    static std::optional<int> ParsePort(std::string_view text);
};
