#pragma once

#include "backend/data/Currency.h"

#include <string_view>

struct Account;

/// A player's currencies and tokens. No balance goes below zero or above its cap.
namespace Wallet {

/// Refuses what the player can't afford.
void Charge(Account& player, std::string_view currency, int amount);
void Credit(Account& player, std::string_view currency, int amount);
/// Lets time pass for the balances that refill. It doesn't count while one is full.
void Refill(Account& player, int seconds);

} // namespace Wallet
