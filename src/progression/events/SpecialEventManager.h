#pragma once

#include <string>
#include <string_view>

/// Tells which of the game data's seasonal events are running. While they are switched off there, none is.
class SpecialEventManager {
public:
    static bool IsSpecialEventActive(std::string_view id);
    /// The first that is running; empty if none is.
    static std::string CurrentSpecialEventId();
};
