#pragma once

#include "backend/data/Rarity.h"
#include "engine/base/OrderedMap.h"
#include "engine/describe/TypeOf.h"

#include <string>
#include <vector>

// What karts, parts and kart cosmetics cost. Looks and driving values are in their definitions, under the same ids.

/// One level step of a part.
struct PartUpgradePrice {
    int coins = 0;
    int parts = 0;
    int xp = 0;

    static void Describe(Description<PartUpgradePrice>& d);
};

struct SharedCarPart {
    std::string Name;
    ::Rarity Rarity = ::Rarity::COMMON;

    static void Describe(Description<SharedCarPart>& d);
};

/// A paint job, a trail or a decal.
struct SharedCarSkin {
    bool AlwaysUnlocked = false;
    std::string Name;
    int Price = 0;
    std::string Rarity;

    static void Describe(Description<SharedCarSkin>& d);
};

struct SharedCar {
    /// Blueprints that unlock the kart; 0 for one that everybody owns.
    int BlueprintCount = 0;
    bool IsEnabled = false;
    std::string Name;
    int OrderNumber = 0;
    std::vector<SharedCarPart> Parts;
    /// Above 0 the kart is collected as blueprints, else it lies on the trophy road.
    int ScratchCount = 0;
    std::vector<SharedCarSkin> Skins;
    /// Entry i leads from level i to i + 1. Only the first kart's prices are read, for every part.
    OrderedMap<::Rarity, std::vector<PartUpgradePrice>> PartUpgradePrices;
    /// Entry level - 1 is how much of the statistic leads to the next level.
    std::vector<int> LevelRequirements;
    std::string LevelRequirementStat;
    std::vector<int> LevelXps;

    /// Empty for a rarity without prices.
    const std::vector<PartUpgradePrice>& GetPartPrices(::Rarity rarity) const;
    /// For a part on which so many copies have been spent. Null at its highest level.
    const PartUpgradePrice* GetNextPartPrice(::Rarity rarity, int usedCount) const;
    /// The copies that take a part from level 0 to its maximum.
    int GetFullPartCount(::Rarity rarity) const;
    int GetLevelupStatRequirement(int level) const;
    static void Describe(Description<SharedCar>& d);
};

/// The prices of kart levels. Levels count from 1.
struct SharedCarSettings {
    /// The balance that pays for the part of a level's statistic that is still missing.
    std::string SkipCurrency;
    std::vector<int> LevelPointCosts;
    std::vector<int> LevelCoinCosts;

    int GetLevelUpCoinCostAtLevel(int level) const;
    int GetLevelUpPointCostAtLevel(int level) const;
    static void Describe(Description<SharedCarSettings>& d);
};

struct SharedCustomizationDef {
    std::vector<SharedCarSkin> Trails;
    std::vector<SharedCarSkin> Decals;

    static void Describe(Description<SharedCustomizationDef>& d);
};
