#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/describe/TypeOf.h"

#include <string>

enum class PlayerCarStatType {
    DRIVE_METERS,
    FINISH_RACE_ANY,
    COLLECT_POWERUP,
    COLLECT_LIGHTNING,
    DRIFT_METERS,
    OVERTAKE_PLAYERS,
    DRIFT_BOOSTS,
    DRIVE_METERS_NO_STEER,
};

/// What a kart has done, by the names of `PlayerCarStatType`: until now, and until its last level-up.
struct PlayerCarStats {
    OrderedMap<std::string, int> CurrentStats;
    OrderedMap<std::string, int> LastLevelupStats;

    int GetStat(PlayerCarStatType stat) const;
    int GetLastLevelStat(PlayerCarStatType stat) const;
    static void Describe(Description<PlayerCarStats>& d);
};
