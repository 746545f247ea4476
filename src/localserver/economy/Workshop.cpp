#include "localserver/economy/Workshop.h"

#include "backend/FindBy.h"
#include "backend/data/SharedData.h"
#include "localserver/economy/Wallet.h"
#include "localserver/store/Account.h"
#include "localserver/store/Refusal.h"

namespace {

constexpr std::string_view blueprintOffer = "blueprint";

const SharedCar& RulesOfKart(const SharedData& data, std::string_view kartId) {
    const SharedCar* rules = FindBy(data.Cars, &SharedCar::Name, kartId);
    Require(rules != nullptr, "There is no such kart");
    return *rules;
}

/// 0 where no level follows.
int ExperienceToLeave(const SharedCar& rules, int level) {
    const bool hasNext = level >= 1 && level <= std::ssize(rules.LevelRequirements);
    return hasNext && level <= std::ssize(rules.LevelXps) ? rules.LevelXps[level - 1] : 0;
}

void AddExperience(const SharedCar& rules, BackendCar& kart, int experience) {
    kart.XP += experience;
    for (int needed; (needed = ExperienceToLeave(rules, kart.Level)) > 0 && kart.XP >= needed; ++kart.Level)
        kart.XP -= needed;
}

} // namespace

int Workshop::AddBlueprints(const SharedData& data, Account& player, const std::string& kartId, int count) {
    BackendCar& kart = player.Kart(kartId);
    if (kart.IsUnlocked)
        return 0;
    const int missing = std::max(RulesOfKart(data, kartId).BlueprintCount - kart.BlueprintCount, 0);
    const int taken = std::min(count, missing);
    kart.BlueprintCount += taken;
    if (taken == missing) {
        kart.IsUnlocked = true;
        player.UnlockedCar = kartId;
    }
    return taken;
}

void Workshop::BuyBlueprint(const SharedData& data, Account& player, const std::string& kartId) {
    const SharedCar& rules = RulesOfKart(data, kartId);
    const SharedPurchasableItem* offer = FindBy(data.PurchasableItems, &SharedPurchasableItem::Name, blueprintOffer);
    Require(offer && !offer->prices.empty() && rules.ScratchCount > 0, "This kart's blueprints are not for sale");
    Require(player.Kart(kartId).BlueprintCount + 1 == rules.BlueprintCount, "Only the last blueprint is for sale");
    Wallet::Charge(player, offer->prices[0].currency, offer->prices[0].amount);
    player.Rewards = {{RewardType::BLUEPRINT, kartId, offer->Name, AddBlueprints(data, player, kartId, 1)}};
}

void Workshop::LevelUpKart(const SharedData& data, Account& player, const std::string& kartId) {
    BackendCar& kart = player.Kart(kartId);
    Require(kart.IsUnlocked, "The kart is locked");
    const std::optional<BackendCar::LevelPrice> price =
        kart.NextLevelPrice(RulesOfKart(data, kartId), data.CarSettings);
    Require(price.has_value(), "The kart is at its highest level");
    Wallet::Charge(player, Currency::coins, price->coins);
    Wallet::Charge(player, data.CarSettings.SkipCurrency, price->points);
    ++kart.Level;
    kart.Stats.LastLevelupStats = kart.Stats.CurrentStats;
}

void Workshop::AddParts(Account& player, const std::string& partName, int count) {
    const auto part = std::ranges::find(player.Parts, partName, &BackendPart::Name);
    if (part == player.Parts.end())
        player.Parts.push_back({partName, count});
    else
        part->Count += count;
}

void Workshop::UpgradePart(const SharedData& data, Account& player, const std::string& partName) {
    const auto part = std::ranges::find(player.Parts, partName, &BackendPart::Name);
    const SharedCarPart* listed = FindBy(data.Parts, &SharedCarPart::Name, partName);
    Require(listed && part != player.Parts.end(), "The part hasn't been found yet");
    const PartUpgradePrice* step = data.Cars.at(0).GetNextPartPrice(listed->Rarity, part->UsedCount);
    Require(step != nullptr, "The part is at its highest level");
    Require(part->Count >= step->parts, "Not enough copies of the part");
    Wallet::Charge(player, Currency::coins, step->coins);
    part->Count -= step->parts;
    part->UsedCount += step->parts;
    AddExperience(data.Cars.at(0), player.Kart(data.Cars.at(0).Name), step->xp);
}

void Workshop::UpdateKarts(const SharedData& data, Account& player) {
    for (BackendCar& kart : player.Cars) {
        const SharedCar* rules = FindBy(data.Cars, &SharedCar::Name, kart.Name);
        if (!rules)
            continue;
        kart.IsUnlocked = kart.IsUnlocked || kart.BlueprintCount >= rules->BlueprintCount;
        if (kart.IsUnlocked) {
            kart.BlueprintCount = std::max(kart.BlueprintCount, rules->BlueprintCount);
            kart.Parts = player.Parts;
        }
        kart.RequiredXP = rules == &data.Cars.front() ? ExperienceToLeave(*rules, kart.Level) : 0;
        kart.MissingXP = std::max(kart.RequiredXP - kart.XP, 0);
    }
}
