#pragma once

/// The names of the balances that players see.
namespace Currency {
inline constexpr const char* coins = "coins";
inline constexpr const char* gems = "diamonds";
inline constexpr const char* powerPoints = "powerpoints";
} // namespace Currency
