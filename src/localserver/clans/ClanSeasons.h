#pragma once

class Transaction;

/// What a season's end brings to the teams.
namespace ClanSeasons {

/// The first time in a new season it takes down every team's score in the one before, and owes the chests for it to
/// the members who played then. It must run before any player's trophies are set back.
void CloseBefore(const Transaction& transaction, int current);

} // namespace ClanSeasons
