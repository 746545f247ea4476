#pragma once

/// Races that a player sets up for friends.
class CustomRaceHelper {
public:
    static inline bool IsCustomRace = false;
};
