#pragma once

/// The names of a player's balances.
namespace Currency {
inline constexpr const char* coins = "coins";
inline constexpr const char* gems = "diamonds";
inline constexpr const char* powerPoints = "powerpoints";
inline constexpr const char* passTokens = "zestPassToken";
/// How many tokens of the pass a player without one can still earn.
inline constexpr const char* passAllowance = "zestPassFreeToken";
/// Each halves a chest's wait once.
inline constexpr const char* chestTickets = "chestHalveToken";
} // namespace Currency
