#pragma once

#include <optional>

/// What the player has chosen for an offline race against computer drivers.
struct SinglePlayerSettings {
    int lapCount = 3;
    int botCount = 5;
    /// From 0, easy, to 2, hard.
    int difficulty = 0;
};

/// Keeps the settings of the single-player menu, where the race's set-up finds them.
class SinglePlayerMenuController {
public:
    /// Nothing until somebody has chosen.
    static inline std::optional<SinglePlayerSettings> settings;
};
