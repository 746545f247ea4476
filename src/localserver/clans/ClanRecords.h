#pragma once

#include "engine/documents/Json.h"
#include "localserver/clans/Roster.h"

struct SharedClans;

/// Teams as clients get them. They lie in tables of their own, and only a record that is sent has them in it.
namespace ClanRecords {

/// Refuses an unknown team.
Json Of(const Transaction& transaction, int clan);

/// What its members' trophies make of a team.
struct Standing {
    /// The best count in full, and those after them less and less, so that a small team isn't out of the running.
    int score = 0;
    int average = 0;
};
Standing StandingOf(const SharedClans& rules, std::vector<int> trophies);

/// Puts the player's team, invitations and the team's rewards into their record.
void AddTo(Transaction& transaction, int player, Json& record);

} // namespace ClanRecords
