#pragma once

#include "backend/player/BackendPart.h"
#include "backend/player/PlayerCarStats.h"

#include <optional>

struct SharedCar;
struct SharedCarSettings;

/// One kart of the player record, locked or not. It levels up by one of its statistics.
struct BackendCar {
    struct LevelPrice {
        int coins = 0;
        int points = 0;
    };

    /// What a level costs that can't be had.
    static constexpr int unaffordable = 999999999;

    int CarId = 0;
    std::string Name;
    int BlueprintCount = 0;
    bool IsUnlocked = false;
    std::vector<std::string> Skins;
    std::vector<BackendPart> Parts;
    int XP = 0;
    /// Counts from 1.
    int Level = 0;
    PlayerCarStats Stats;
    int MissingXP = 0;
    int RequiredXP = 0;

    int CurrentXP() const { return RequiredXP - MissingXP; }
    /// Null for a kart that the game data lacks.
    const ::SharedCar* SharedCar() const;
    /// Nothing when the game data names no statistic that this version knows.
    std::optional<PlayerCarStatType> LevelUpStatType() const;

    int GetMaxLevel() const;
    int GetCurrentLevel() const { return Level; }
    bool IsMaxLevel() const;
    float GetLevelScalar(int overrideLevel = -1) const;

    /// The share of the way to the next level, and the same as two amounts of the statistic.
    float GetLevelProgress(int& current, int& target) const;
    std::string GetLevelProgressText() const;
    /// Points pay for what is missing of the statistic. Nothing where no level follows. The server asks this, too.
    std::optional<LevelPrice> NextLevelPrice(const ::SharedCar& rules, const SharedCarSettings& prices) const;
    /// Whether the player can pay for the next level.
    bool CanLevelUp(int& coinCost, int& pointCost) const;
    static void Describe(Description<BackendCar>& d);
};
