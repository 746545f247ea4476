#pragma once

#include "backend/player/User.h"
#include "net/servers/GameServer.h"

/// The race that the matchmaker has made, or is still making.
struct MatchmakingGame {
    static void Describe(Description<MatchmakingGame>& d);

    std::string Room;
    /// The track's id.
    std::string Scene;
    bool MatchFound = false;
    GameServer Server;
    std::string GameID;
    bool Mirrored = false;
    /// Which of the weapon modes; 0 is the usual one.
    int ItemMode = 0;
};

/// What the matchmaker tells those who are searching.
struct MatchmakingResult {
    static void Describe(Description<MatchmakingResult>& d);

    MatchmakingGame Game;
    /// The people; bots take the other seats.
    std::vector<User> Clients;
    /// Seconds that the search took. It is measured here and doesn't travel.
    float matchmakingTime = 0;
};
