#pragma once

#include <string>

class Transaction;
struct Account;
struct SharedCarPart;
struct SharedChestDrop;
struct SharedData;
struct SharedPurchasableItem;

/// What comes out of chests, purchases and quests. All of it is given to the player and listed in the record's
/// `Rewards`, with the source.
namespace Loot {

/// Draws the chest's contents. Each group of drops yields one at most. A drop that names no item takes one of the
/// rarity in its `typeInfo` that the player still lacks, and what the player has already comes as coins.
void Grant(Transaction& transaction, Account& player, const std::string& chestName, const std::string& source);
/// One reward, whatever its chance.
void Grant(Transaction& transaction, Account& player, const SharedChestDrop& reward, const std::string& source);
/// All that the item promises, for whatever it was paid.
void Grant(Transaction& transaction, Account& player, const SharedPurchasableItem& item, const std::string& source);

/// The player doesn't have all the copies that the part can take.
bool IsUseful(const SharedData& data, const Account& player, const SharedCarPart& part);

} // namespace Loot
