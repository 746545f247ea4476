/*
 * Lengths and moments are both plain 64-bit tick counts, so sums, differences and comparisons are
 * exact integer work. The types keep the two apart: a moment plus a span is a moment, and a moment
 * minus a moment is a span. Doubles come in only through FromSeconds and the Total functions.
 * Neither type stores a time zone, and the operators don't check for overflow.
 */
#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A length of time in ticks of 100 ns.
struct TimeSpan {
    static constexpr std::int64_t ticksPerMillisecond = 10'000;
    static constexpr std::int64_t ticksPerSecond = 1000 * ticksPerMillisecond;
    static constexpr std::int64_t ticksPerDay = 86'400 * ticksPerSecond;

    std::int64_t ticks = 0;

    static TimeSpan FromSeconds(double seconds);

    // The whole length in one unit, not a clock's field: 90 minutes are 1.5 in TotalHours.
    constexpr double TotalMilliseconds() const { return static_cast<double>(ticks) / ticksPerMillisecond; }
    constexpr double TotalSeconds() const { return static_cast<double>(ticks) / ticksPerSecond; }
    constexpr double TotalMinutes() const { return TotalSeconds() / 60; }
    constexpr double TotalHours() const { return TotalSeconds() / 3600; }
    constexpr double TotalDays() const { return TotalSeconds() / 86'400; }

    constexpr TimeSpan operator+(TimeSpan other) const { return {ticks + other.ticks}; }
    constexpr TimeSpan operator-(TimeSpan other) const { return {ticks - other.ticks}; }
    auto operator<=>(const TimeSpan&) const = default;
};

/// A moment, in ticks of 100 ns since 0001-01-01.
struct DateTime {
    // The defaults make a date without a time mean its midnight. The order of the fields matters,
    // since they are filled and unpacked by position.
    struct Calendar {
        int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    };

    // Days from 0001-01-01 to 1970-01-01, with the Gregorian rules carried back: 1969 * 365 + 477
    // leap days.
    static constexpr std::int64_t unixEpochTicks = 719'162 * TimeSpan::ticksPerDay;

    std::int64_t ticks = 0;

    static DateTime FromCalendar(Calendar calendar);
    static constexpr DateTime FromUnixMilliseconds(std::int64_t milliseconds) {
        return {unixEpochTicks + milliseconds * TimeSpan::ticksPerMillisecond};
    }
    /// ISO 8601, with or without time, fraction and offset; the result is UTC.
    static std::optional<DateTime> Parse(std::string_view text);

    Calendar ToCalendar() const;
    // Division drops what is finer than a millisecond, towards the epoch: 15,000 ticks after it
    // give 1, and 15,000 before it give -1.
    constexpr std::int64_t UnixMilliseconds() const { return (ticks - unixEpochTicks) / TimeSpan::ticksPerMillisecond; }
    /// "2030-01-31T08:00:00.25Z"; without the fraction if there is none.
    std::string Iso() const;
    /// The midnight with which this day began.
    constexpr DateTime Date() const { return {ticks - ticks % TimeSpan::ticksPerDay}; }
    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }

    constexpr DateTime operator+(TimeSpan span) const { return {ticks + span.ticks}; }
    constexpr DateTime operator-(TimeSpan span) const { return {ticks - span.ticks}; }
    constexpr TimeSpan operator-(DateTime other) const { return {ticks - other.ticks}; }
    auto operator<=>(const DateTime&) const = default;
};
