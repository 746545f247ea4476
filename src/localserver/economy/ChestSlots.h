#pragma once

#include <string>

class Transaction;
struct Account;
struct BackendChest;

/// The chests that wait in a player's slots. One unlocks at a time; with the season pass another may queue behind it.
namespace ChestSlots {

inline constexpr int count = 4;

/// Closed, behind the others. One beyond the last slot stays out of sight until it has moved up.
BackendChest& Add(Account& player, const std::string& chestName);
/// A league race's stars, by the place from 0, and the chest that they may complete. With no slot free there are none.
/// Tells whether a chest came.
bool AddStars(Transaction& transaction, Account& player, int place);

/// Asking again for a chest that unlocks or queues already changes nothing. A league event halves the time.
void Start(const Transaction& transaction, Account& player, int chestId);
void Queue(const Transaction& transaction, Account& player, int chestId);
void Open(Transaction& transaction, Account& player, int chestId);
/// Pays in gems for the time that is left, which may be none.
void OpenEarly(Transaction& transaction, Account& player, int chestId);
/// Takes half of the time that is left. Less than half an hour goes at once, and the chest opens.
void Halve(Transaction& transaction, Account& player, int chestId);

/// Lets time pass, and works out the chests' places and which of them are ready.
void Update(const Transaction& transaction, Account& player, int seconds);

} // namespace ChestSlots
