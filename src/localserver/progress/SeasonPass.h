#pragma once

#include "engine/documents/Json.h"

class Transaction;
struct Account;

/// The season pass: tokens that races and quests earn, and the chests of the tiers that they reach.
namespace SeasonPass {

enum class Side { Free = 1, Premium = 2 };

/// Without the pass only as many as the allowance still holds. Gives their number.
int AddTokens(Account& player, int amount);

void Claim(Transaction& transaction, Account& player, int season, int tier, Side side);
/// Takes the tokens beyond the last tier, so that new ones lead to another chest.
void ClaimBonus(Transaction& transaction, Account& player, int season);
/// What was claimed, by tier: 1 for the free side, 2 for the other, 3 for both.
Json ClaimStatus(const Account& player);

/// The pass of the running season, which also moves the player on by so many tiers.
void Buy(const Transaction& transaction, Account& player, int tiers);

/// Owes what the running season's pass has brought and the player hasn't claimed.
void PayOut(const Transaction& transaction, Account& player);

} // namespace SeasonPass
