/*
 * Gives the wall clock's fields as a DateTime, without the fraction of a second; if the conversion
 * fails, the moment comes back unchanged.
 */
#include "engine/time/LocalTime.h"

#include <ctime>

DateTime LocalTimeOf(DateTime moment) {
    const auto seconds = static_cast<std::time_t>(moment.UnixMilliseconds() / 1000);
    std::tm wall{};
    if (!localtime_r(&seconds, &wall))
        return moment;
    return DateTime::FromCalendar(
        {wall.tm_year + 1900, wall.tm_mon + 1, wall.tm_mday, wall.tm_hour, wall.tm_min, wall.tm_sec});
}
