#pragma once

#include "engine/time/DateTime.h"

#include <map>
#include <string>

/// Counts what each address adds to the database in an hour, so that nobody fills the disk.
class HourlyLimit {
public:
    explicit HourlyLimit(int most) : most(most) {}

    bool Admit(const std::string& address, DateTime now) {
        // One that lies further ahead comes from a clock that was.
        const auto isOver = [&](const Count& count) { return count.end <= now || count.end > now.AddSeconds(hour); };
        std::erase_if(counts, [&](const auto& each) { return isOver(each.second); });
        Count& count = counts.try_emplace(address, now.AddSeconds(hour)).first->second;
        return ++count.added <= most;
    }

private:
    static constexpr double hour = 3600;

    struct Count {
        DateTime end;
        int added = 0;
    };

    int most;
    std::map<std::string, Count> counts;
};
