/*
 * Answers what part steps and kart levels cost, from tables that the game data fills. Part steps
 * are grouped by rarity, and `GetPartPrices` is the base on which the other part look-ups add up
 * copies. Level look-ups count from 1 and throw for a level outside their table, whereas a rarity
 * without prices just gives an empty list.
 */
#include "backend/data/SharedCars.h"

#include "engine/describe/Description.h"

const std::vector<PartUpgradePrice>& SharedCar::GetPartPrices(::Rarity rarity) const {
    // Static because a reference to it is returned; a local one would be gone by then.
    static const std::vector<PartUpgradePrice> none;
    const std::vector<PartUpgradePrice>* prices = PartUpgradePrices.Find(rarity);
    return prices ? *prices : none;
}

const PartUpgradePrice* SharedCar::GetNextPartPrice(::Rarity rarity, int usedCount) const {
    int count = 0;
    // Adds up copies until the sum exceeds those spent. For steps of 2, 4 and 10 copies, 2 spent
    // gives the second step, as 2 isn't above 2 but 6 is; 5 spent still gives it, and 16 gives
    // null.
    for (const PartUpgradePrice& price : GetPartPrices(rarity))
        if (count += price.parts; count > usedCount)
            return &price;
    return nullptr;
}

// Steps of 2, 4 and 10 make 16, the very count from which `GetNextPartPrice` returns null.
int SharedCar::GetFullPartCount(::Rarity rarity) const {
    int count = 0;
    for (const PartUpgradePrice& price : GetPartPrices(rarity))
        count += price.parts;
    return count;
}

int SharedCar::GetLevelupStatRequirement(int level) const {
    // Level 1 reads entry 0. Level 0 or one past the table throws instead of reading outside it.
    return LevelRequirements.at(level - 1);
}

// These costs are the same for all karts, unlike the statistic's requirements, which each kart has
// for itself.
int SharedCarSettings::GetLevelUpCoinCostAtLevel(int level) const {
    return LevelCoinCosts.at(level - 1);
}

int SharedCarSettings::GetLevelUpPointCostAtLevel(int level) const {
    return LevelPointCosts.at(level - 1);
}

void PartUpgradePrice::Describe(Description<PartUpgradePrice>& d) {
    d.Field("coins", &PartUpgradePrice::coins);
    d.Field("parts", &PartUpgradePrice::parts);
    d.Field("xp", &PartUpgradePrice::xp);
}

void SharedCarPart::Describe(Description<SharedCarPart>& d) {
    d.Field("Name", &SharedCarPart::Name);
    d.Field("Rarity", &SharedCarPart::Rarity);
}

void SharedCarSkin::Describe(Description<SharedCarSkin>& d) {
    d.Field("AlwaysUnlocked", &SharedCarSkin::AlwaysUnlocked);
    d.Field("Name", &SharedCarSkin::Name);
    d.Field("Price", &SharedCarSkin::Price);
    // Plain text, unlike the enum in `SharedCarPart`, so comparing it with a `Rarity` takes the
    // enum's name.
    d.Field("Rarity", &SharedCarSkin::Rarity);
}

void SharedCar::Describe(Description<SharedCar>& d) {
    d.Field("BlueprintCount", &SharedCar::BlueprintCount);
    d.Field("IsEnabled", &SharedCar::IsEnabled);
    d.Field("Name", &SharedCar::Name);
    d.Field("OrderNumber", &SharedCar::OrderNumber);
    d.Field("Parts", &SharedCar::Parts);
    d.Field("ScratchCount", &SharedCar::ScratchCount);
    d.Field("Skins", &SharedCar::Skins);
    d.Field("PartUpgradePrices", &SharedCar::PartUpgradePrices);
    d.Field("LevelRequirements", &SharedCar::LevelRequirements);
    d.Field("LevelRequirementStat", &SharedCar::LevelRequirementStat);
    d.Field("LevelXps", &SharedCar::LevelXps);
}

void SharedCarSettings::Describe(Description<SharedCarSettings>& d) {
    d.Field("SkipCurrency", &SharedCarSettings::SkipCurrency);
    d.Field("LevelPointCosts", &SharedCarSettings::LevelPointCosts);
    d.Field("LevelCoinCosts", &SharedCarSettings::LevelCoinCosts);
}

// Both lists hold the type used for paint jobs, which lets `GetAllSharedCarSkins` join all three.
void SharedCustomizationDef::Describe(Description<SharedCustomizationDef>& d) {
    d.Field("Trails", &SharedCustomizationDef::Trails);
    d.Field("Decals", &SharedCustomizationDef::Decals);
}
