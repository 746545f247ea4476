#pragma once

#include <string>

class Transaction;
struct Account;

/// What comes out of a chest.
namespace Loot {

/// Draws the chest's contents, gives them to the player and lists them in the record's `Rewards`. Each group of drops
/// yields one at most. A drop that names no item takes one of the rarity in its `typeInfo` that the player still lacks,
/// and what the player has already comes as coins.
void Grant(Transaction& transaction, Account& player, const std::string& chestName, const std::string& source);

} // namespace Loot
