#pragma once

#include "engine/time/DateTime.h"

#include <atomic>
#include <chrono>

/// The one clock that all of the server's rules read: UTC, moved on by what a test has added. Any thread.
class ServerClock {
public:
    DateTime Now() const {
        using namespace std::chrono;
        const auto sinceEpoch = duration_cast<milliseconds>(system_clock::now().time_since_epoch());
        return DateTime::FromUnixMilliseconds(sinceEpoch.count()) + TimeSpan{addedTicks};
    }

    /// The time of races, which pings hand to the clients: since the server began, and never set back.
    double Seconds() const {
        return (heldAt == running ? SecondsRun() : heldAt.load()) + TimeSpan{addedTicks}.TotalSeconds();
    }

    void Advance(double seconds) { addedTicks += TimeSpan::FromSeconds(seconds).ticks; }
    /// From now on only `Advance` moves the time of races.
    void Hold() { heldAt = SecondsRun(); }

private:
    static constexpr double running = -1;

    double SecondsRun() const {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
    }

    const std::chrono::steady_clock::time_point began = std::chrono::steady_clock::now();
    std::atomic<int64_t> addedTicks = 0;
    std::atomic<double> heldAt = running;
};
