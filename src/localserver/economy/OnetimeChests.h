#pragma once

#include <string>

class Transaction;
struct Account;

/// The chests that a player earns once. A claim is refused until the record shows that it is earned, and from then on
/// the chest is among the record's `ClaimedChests`.
namespace OnetimeChests {

/// Opens it at once.
void Claim(Transaction& transaction, Account& player, const std::string& chestName, const std::string& source);
/// The first cup's chests count from 1. They go into a slot, closed, and each brings that level's trophies.
void ClaimFromFirstCup(Transaction& transaction, Account& player, int number);
/// The first that is left.
void ClaimNextFromFirstCup(Transaction& transaction, Account& player);
/// As if a new player had raced the cup and opened its chests.
void SkipFirstCup(Transaction& transaction, Account& player);

} // namespace OnetimeChests
