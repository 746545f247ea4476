#pragma once

#include <string>

/// How far the player is from owning a kart: in trophies for one on the trophy road, else in blueprints.
struct KartUnlockProgress {
    static KartUnlockProgress Of(const std::string& kartID);

    /// False for a kart that the game data gives no way to win.
    bool HasGoal() const { return needed > 0; }
    float Share() const;
    /// "3/10"
    std::string Fraction() const;
    /// The last blueprint can be bought. A kart on the road also lacks just one, but has to be won.
    bool IsLastBlueprintForSale() const { return !isOnRoad && owned + 1 == needed; }

    bool isOnRoad = false;
    int owned = 0;
    int needed = 0;
};
