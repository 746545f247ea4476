#pragma once

#include "engine/time/DateTime.h"

#include <atomic>
#include <chrono>
#include <cmath>

/// The one clock that all of the server's rules read: UTC, moved on by what a test has added. Any thread.
class ServerClock {
public:
    DateTime Now() const { return (heldDate != 0 ? DateTime{heldDate} : SystemNow()) + TimeSpan{addedTicks}; }

    /// The time of races, which pings hand to the clients: since the server began, and never set back.
    double Seconds() const {
        return (heldAt == running ? SecondsRun() : heldAt.load()) + TimeSpan{addedTicks}.TotalSeconds();
    }

    void Advance(double seconds) { addedTicks += TimeSpan::FromSeconds(seconds).ticks; }
    /// From now on only `Advance` moves the calendar, which begins at this date.
    void HoldCalendar(DateTime date) { heldDate = date.ticks - addedTicks; }
    /// The same for the time of races. It jumps to the next full hour, so that it doesn't tell how slow the start was.
    void Hold() { heldAt = std::ceil(SecondsRun() / hour) * hour; }

private:
    static constexpr double running = -1, hour = 3600;

    static DateTime SystemNow() {
        using namespace std::chrono;
        const auto sinceEpoch = duration_cast<milliseconds>(system_clock::now().time_since_epoch());
        return DateTime::FromUnixMilliseconds(sinceEpoch.count());
    }

    double SecondsRun() const {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
    }

    const std::chrono::steady_clock::time_point began = std::chrono::steady_clock::now();
    std::atomic<int64_t> addedTicks = 0;
    std::atomic<int64_t> heldDate = 0;
    std::atomic<double> heldAt = running;
};
