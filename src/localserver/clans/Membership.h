#pragma once

#include "localserver/clans/Roster.h"

/// Who joins a team, who leaves it, and who leads it. A team that has members has a leader.
namespace Membership {

/// Refuses a player without a team.
Teammate Of(const Transaction& transaction, int player);

/// Refuses who is in a team already, and one who comes to a full team. Their invitations are done with.
void Add(Transaction& transaction, int player, int clan, int level);
/// An invitation or the code of one opens any team; without it the team must be open, and the player good enough.
void Join(Transaction& transaction, int player, int clan, const std::string& code);

/// For who is in no team it does nothing. A leader leaves the team to the next in rank; with the last member it ends.
void Leave(Transaction& transaction, int player);
void Kick(Transaction& transaction, int actor, int clan, int player);
/// Only the leader's to do. A new leader takes places with the old one.
void ChangeLevel(Transaction& transaction, int actor, int player, int level);

} // namespace Membership
