#pragma once

#include <algorithm>
#include <array>
#include <string_view>

/// Races that a player sets up for friends.
class CustomRaceHelper {
public:
    /// Where a player can go without leaving the room.
    static constexpr std::array AllowedMenusStates{"CUSTOM_RACE_LOBBY", "CUSTOM_RACE_SETTINGS", "LEVEL_SELECT",
                                                   "GARAGE", "GARAGE_FORWARD"};

    static bool IsMenuStateAllowed(std::string_view id) {
        return std::ranges::find(AllowedMenusStates, id) != AllowedMenusStates.end();
    }

    static inline bool IsCustomRace = false;
};
