#pragma once

#include "engine/time/DateTime.h"

#include <map>
#include <string>

/// Counts the accounts that each address begins, so that nobody fills the disk with them.
class Newcomers {
public:
    static inline int mostInAnHour = 100;

    bool Admit(const std::string& address, DateTime now) {
        Count& count = counts[address];
        if (now.ticks >= count.end.ticks) {
            std::erase_if(
                counts, [&](const auto& each) { return each.first != address && now.ticks >= each.second.end.ticks; });
            count = {now.AddSeconds(3600), 0};
        }
        return ++count.begun <= mostInAnHour;
    }

private:
    struct Count {
        DateTime end;
        int begun = 0;
    };

    std::map<std::string, Count> counts;
};
