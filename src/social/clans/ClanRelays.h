#pragma once

#include <string_view>

/// What a relay in a clan's chat begins with if it is no line. JSON follows.
namespace ClanRelays {

inline constexpr std::string_view economyUpdate = "ig_update_economy";
inline constexpr std::string_view partRequest = "ig_part_request";
inline constexpr std::string_view customRaceInvite = "ig_custom_race_invite";

} // namespace ClanRelays
