#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"

#include <string>

/// A member's invitation to a custom race, which goes to the whole clan by its chat.
struct ClanCustomRaceInvite {
    int UserId = 0;
    std::string Username;
    /// The room's name, and the one that players see.
    std::string Id;
    std::string Name;
    DateTime TimeStamp;

    /// It stands for ten minutes.
    bool IsOver() const;
    static void Describe(Description<ClanCustomRaceInvite>& d);
};
