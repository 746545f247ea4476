#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/documents/Json.h"

/// One entry of the backend's list of game servers.
struct GameServer {
    static void Describe(Description<GameServer>& d);

    bool operator==(const GameServer& other) const { return Host == other.Host && GamePort == other.GamePort; }
    std::string ToString() const { return Host + ":" + std::to_string(GamePort); }

    int Id = 0;
    std::string Host;
    int GamePort = 0;
    int MatchmakingPort = 0;
    /// 0: the usual one.
    int ChatPort = 0;
    std::string Region;
    bool IsEnabled = false;
    bool IsMatchmakingServer = false;
    /// Its "roomList" names the custom races.
    Json Stats;
};
