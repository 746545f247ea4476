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
    static inline std::string liveChatHost;
    /// Where links to the game lead, such as invitations. Nothing offers any while it is empty.
    static inline std::string webHost;
    static inline int BackendPort = 5000;
    // The list of game servers replaces these two.
    static inline int ChatPort = 6002;
    static inline int MatchmakingPort = 6001;

    static std::string BackendHost(ServerType type);
    static std::string ChatHost(ServerType type);
    static std::string MatchmakingHost(ServerType type);
    /// Only live matchmaking may be on another machine than the backend says.
    static void SetMatchmakingHost(std::string host) { listedMatchmakingHost = std::move(host); }
    /// Nothing unless the text is a number from 0 to 65535.
    static std::optional<int> ParsePort(std::string_view text);

private:
    static inline std::optional<std::string> listedMatchmakingHost;
};
