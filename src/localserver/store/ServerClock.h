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

    void Advance(double seconds) { addedTicks += TimeSpan::FromSeconds(seconds).ticks; }

private:
    std::atomic<int64_t> addedTicks = 0;
};
