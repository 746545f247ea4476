#pragma once

#include "backend/data/Currency.h"
#include "backend/player/BackendRecords.h"

#include <string_view>
#include <vector>

struct Account;

/// A player's currencies and tokens. No balance goes below zero or above its cap.
namespace Wallet {

/// Refuses what the player can't afford.
void Charge(Account& player, std::string_view currency, int amount);
void Credit(Account& player, std::string_view currency, int amount);
/// Gives the balances the caps and rates of these, which new players start with, and adds those that are missing.
void Renew(Account& player, const std::vector<BackendBalance>& current);
/// Lets time pass for the balances that refill. It doesn't count while one is full.
void Refill(Account& player, int seconds);

} // namespace Wallet
