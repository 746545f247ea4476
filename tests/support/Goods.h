#pragma once

#include "backend/player/BackendRecords.h"

#include <string>

struct Account;
class Transaction;
class User;

// Gives a test's player what they would have to win.
//
//     LogIn([](Account& player) { GiveChest(player, "raceChestSmall"); GivePart(player, "PART_ENGINE", 3); });

/// Into the next slot; gives its id. An OPENING one with no seconds left is ready.
int GiveChest(Account& player, const std::string& name, ChestState state = ChestState::CLOSED, int secondsLeft = 0);
/// `spent` copies have gone into its levels already.
void GivePart(User& player, const std::string& name, int copies, int spent = 0);
/// On the server's account, or on the game's own record where there is no server.
void GiveKart(User& player, const std::string& kartId);
void GiveAllKarts(User& player);
/// With the player as its leader, for gems that they are given. Gives the team's id.
int FoundTeam(Transaction& transaction, int founder, int minRank = 0);
