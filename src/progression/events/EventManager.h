#pragma once

#include <string>

/// Events that change the league's races and rewards for some days.
class EventManager {
public:
    /// Its name in the game data; empty while none is running.
    static inline std::string currentLeagueEvent;
};
