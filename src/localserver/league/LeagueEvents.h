#pragma once

#include "engine/time/DateTime.h"

#include <string>

/// The bonuses of league races, on the weekends between the parties. The three kinds take turns.
namespace LeagueEvents {

inline constexpr char fastChests[] = "FastChest", extraCoins[] = "ExtraCoins", extraTokens[] = "ExtraTokens";

struct Weekend {
    std::string event;
    DateTime start;
    DateTime end;
};

/// The running weekend or the next one, or one that comes so many later.
Weekend From(DateTime now, int later = 0);
/// The name of the running event, or "None".
std::string At(DateTime now);

} // namespace LeagueEvents
