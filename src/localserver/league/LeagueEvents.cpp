#include "localserver/league/LeagueEvents.h"

#include <algorithm>

LeagueEvents::Weekend LeagueEvents::From(DateTime now, int later) {
    constexpr const char* kinds[] = {extraTokens, fastChests, extraCoins};
    constexpr TimeSpan between{14 * TimeSpan::ticksPerDay}, length{3 * TimeSpan::ticksPerDay};
    static const DateTime first = DateTime::FromCalendar({2024, 1, 19});
    // One that ends at this moment is over.
    const int64_t number = std::max<int64_t>((now - first - length).ticks / between.ticks + (now >= first + length), 0);
    const DateTime start = first + TimeSpan{(number + later) * between.ticks};
    return {kinds[(number + later) % std::ssize(kinds)], start, start + length};
}

std::string LeagueEvents::At(DateTime now) {
    const Weekend weekend = From(now);
    return weekend.start <= now ? weekend.event : "None";
}
