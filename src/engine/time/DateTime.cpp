/*
 * Converts between ISO 8601 text, calendar fields and ticks. Parse walks the text once from the
 * front with a scanner whose failure is checked at the end, then goes through FromCalendar and
 * takes off the offset to reach UTC. Iso goes the other way through ToCalendar, after clamping to
 * what four-digit years can hold. Day counts come from std::chrono, which counts from 1970, so
 * unixEpochTicks shifts them to the year 1.
 */
#include "engine/time/DateTime.h"

#include "engine/math/Scalars.h"

#include <fmt/core.h>

#include <algorithm>
#include <chrono>

namespace {

/// Takes a date's text apart from the front. After a piece that isn't as expected it stays failed.
class DateScanner {
public:
    explicit DateScanner(std::string_view text) : rest(text) {}

    bool IsWhollyRead() const { return !failed && rest.empty(); }
    bool HasDigit() const { return !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; }

    // A miss consumes nothing and isn't a failure, which lets optional parts be tried in turn;
    // NumberAfter makes the separator compulsory.
    bool Take(char wanted) {
        const bool found = rest.starts_with(wanted);
        rest.remove_prefix(found ? 1 : 0);
        return found;
    }

    int Number(int digits, int most) {
        int number = 0;
        for (; digits > 0 && HasDigit(); --digits, rest.remove_prefix(1))
            number = number * 10 + (rest[0] - '0');
        // Too few digits fail, while surplus ones stay in the text for the next piece to trip
        // over.
        failed |= digits > 0 || number > most;
        return number;
    }

    int NumberAfter(char separator, int most) {
        failed |= !Take(separator);
        return Number(2, most);
    }

    // Each digit is worth a tenth of the one before: ".25" gives 2 * 1,000,000 + 5 * 100,000 =
    // 2,500,000 ticks. From the eighth digit on the unit is 0, so finer digits are read but add
    // nothing.
    TimeSpan Fraction() {
        TimeSpan fraction;
        if (Take('.'))
            for (std::int64_t unit = TimeSpan::ticksPerSecond / 10; HasDigit(); unit /= 10)
                fraction.ticks += unit * Number(1, 9);
        return fraction;
    }

    TimeSpan Offset() {
        const int sign = Take('Z') ? 0 : Take('+') ? 1 : Take('-') ? -1 : 0;
        if (sign == 0)
            return {};
        const int hours = Number(2, 23);
        Take(':');
        // The colon and the minutes are optional: "+05:30" and "+0530" both give 19,800 seconds.
        return TimeSpan::FromSeconds(sign * (hours * 3600 + (HasDigit() ? Number(2, 59) : 0) * 60));
    }

private:
    std::string_view rest;
    bool failed = false;
};

std::chrono::year_month_day DayOf(const DateTime::Calendar& calendar) {
    return std::chrono::year(calendar.year) / calendar.month / calendar.day;
}

} // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    // More than the calendar holds, and little enough to be added to any date.
    constexpr double mostSeconds = 4e11;
    // The limit makes 4e18 ticks; with the 3.2e18 of the year 9999 that still fits 64 bits. NaN
    // must be caught first, as llround has no defined result for it.
    return {std::isnan(seconds) ? 0 : std::llround(Clamp(seconds, -mostSeconds, mostSeconds) * ticksPerSecond)};
}

DateTime DateTime::FromCalendar(Calendar calendar) {
    const std::int64_t days = std::chrono::sys_days(DayOf(calendar)).time_since_epoch().count();
    const std::int64_t seconds = calendar.hour * 3600 + calendar.minute * 60 + calendar.second;
    return {unixEpochTicks + days * TimeSpan::ticksPerDay + seconds * TimeSpan::ticksPerSecond};
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    DateScanner scanner(text);
    // Braces evaluate their items from left to right, which the scanner needs to read year, month
    // and day in order.
    Calendar calendar{scanner.Number(4, 9999), scanner.NumberAfter('-', 12), scanner.NumberAfter('-', 31)};
    TimeSpan beyondSeconds;
    if (scanner.Take('T') || scanner.Take(' ')) {
        calendar.hour = scanner.Number(2, 23);
        calendar.minute = scanner.NumberAfter(':', 59);
        calendar.second = scanner.Take(':') ? scanner.Number(2, 59) : 0;
        beyondSeconds = scanner.Fraction();
    }
    const TimeSpan offset = scanner.Offset();
    // The scanner checks only upper limits, so ok() turns away month 0 or 30 February. Chrono
    // knows a year 0, but ticks begin with year 1.
    if (!scanner.IsWhollyRead() || calendar.year == 0 || !DayOf(calendar).ok())
        return {};
    return FromCalendar(calendar) + beyondSeconds - offset;
}

DateTime::Calendar DateTime::ToCalendar() const {
    const std::chrono::days sinceEpoch((Date().ticks - unixEpochTicks) / TimeSpan::ticksPerDay);
    const std::chrono::year_month_day day{std::chrono::sys_days(sinceEpoch)};
    const int second = static_cast<int>(ticks % TimeSpan::ticksPerDay / TimeSpan::ticksPerSecond);
    return {static_cast<int>(day.year()),
            static_cast<int>(static_cast<unsigned>(day.month())),
            static_cast<int>(static_cast<unsigned>(day.day())),
            second / 3600,
            second / 60 % 60,
            second % 60};
}

std::string DateTime::Iso() const {
    // Beyond the calendar's ends the text could not be read back, and a record that holds it would be lost whole.
    const DateTime written = std::clamp(*this, DateTime{}, FromCalendar({9999, 12, 31, 23, 59, 59}));
    const auto [year, month, day, hour, minute, second] = written.ToCalendar();
    std::string fraction = fmt::format(".{:07}", written.ticks % TimeSpan::ticksPerSecond);
    // Trailing zeros go, and the dot too if nothing is left: ".2500000" becomes ".25". For
    // ".0000000" the search gives npos, and npos + 1 wraps to 0, which erases it all.
    fraction.erase(fraction.find_last_not_of(".0") + 1);
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}{}Z", year, month, day, hour, minute, second, fraction);
}
