#pragma once

#include <string>

class Transaction;
struct Account;

/// What a player gets by logging in. The reply of the login names one, by its id in the game data, and the game
/// announces it.
namespace LoginRewards {

/// The chests of the last season's pass that were earned and not claimed.
inline constexpr char seasonPass[] = "seasonPass";
/// The chest of a party's challenge, likewise.
inline constexpr char party[] = "party";

void Add(Account& player, const std::string& id);
/// Grants the reward that has waited longest, and gives its id; empty when there is none. A player who was away for a
/// week finds one, too.
std::string Grant(Transaction& transaction, Account& player);

} // namespace LoginRewards
