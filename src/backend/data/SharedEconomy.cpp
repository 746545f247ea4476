/*
 * Maps the economy part of the game data onto plain records and answers three small questions
 * about them. Each Describe ties names in the data to members, and larger records reach smaller
 * ones through their lists, as a chest type does with its drops. The lookups then read the filled
 * records: a drop by type, a multiplier by event and currency, and whether an item has an "iap"
 * price. They change nothing and report a miss as null or false. Because a lookup can hand out a
 * pointer into a record, that record must outlive the pointer and stay unchanged meanwhile.
 */
#include "backend/data/SharedEconomy.h"

#include "backend/FindBy.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"

// Searches the groups in order and ignores their boundaries and the drops' chances. With groups
// {coins} and {Gems, gems}, a search for "GEMS" returns the first entry of the second group. The
// result points into Drops, so changing that list can leave it dangling.
const SharedChestDrop* SharedChestType::TryFindDropOfType(std::string_view type) const {
    for (const std::vector<SharedChestDrop>& group : Drops)
        for (const SharedChestDrop& drop : group)
            if (!drop.type.empty() && EqualsIgnoringCase(drop.type, type))
                return &drop;
    return nullptr;
}

// Looks up the event first and the currency within it second, so an unknown event and an unlisted
// currency both give null. A non-null result can still hold a ChangeMultiplier of 0, which has no
// effect, so callers must check the value as well.
const SharedEventCurrencyMultiplier* SharedEvents::TryGetEventCurrencyMultiplier(const std::string& eventName,
                                                                                 const std::string& currency) const {
    const auto* multipliers = CurrencyOverrides.Find(eventName);
    return multipliers ? multipliers->Find(currency) : nullptr;
}

// The names in quotes belong to the data and the pointers to the code. Renaming a member is
// harmless as long as its quoted name stays the same, including its letter case, which differs
// between records.
void SharedChestDrop::Describe(Description<SharedChestDrop>& d) {
    d.Field("chance", &SharedChestDrop::chance);
    d.Field("max", &SharedChestDrop::max);
    d.Field("min", &SharedChestDrop::min);
    d.Field("type", &SharedChestDrop::type);
    d.Field("typeInfo", &SharedChestDrop::typeInfo);
    d.Field("skinName", &SharedChestDrop::skinName);
    d.Field("carSkinName", &SharedChestDrop::carSkinName);
    d.Field("carName", &SharedChestDrop::carName);
    d.Field("emoteName", &SharedChestDrop::emoteName);
    d.Field("partName", &SharedChestDrop::partName);
}

void SharedChestType::Describe(Description<SharedChestType>& d) {
    d.Field("AutoClaim", &SharedChestType::AutoClaim);
    d.Field("CanClaimOnce", &SharedChestType::CanClaimOnce);
    // A list of lists: the data has to keep the outer level even when a chest has a single group.
    d.Field("Drops", &SharedChestType::Drops);
    d.Field("Name", &SharedChestType::Name);
    d.Field("FriendlyName", &SharedChestType::FriendlyName);
    d.Field("Scratches", &SharedChestType::Scratches);
    d.Field("UseRewardMultiplier", &SharedChestType::UseRewardMultiplier);
    d.Field("WaitSeconds", &SharedChestType::WaitSeconds);
    d.Field("ChestVisuals", &SharedChestType::ChestVisuals);
    d.Field("VideoCurrency", &SharedChestType::VideoCurrency);
}

void SharedShopItem::Describe(Description<SharedShopItem>& d) {
    d.Field("Category", &SharedShopItem::Category);
    d.Field("Header", &SharedShopItem::Header);
    d.Field("ItemID", &SharedShopItem::ItemID);
    d.Field("Sprite", &SharedShopItem::Sprite);
    // This list and the next are separate, and nothing here keeps them equally long. Compare their
    // sizes before pairing entries by index.
    d.Field("bonusContent", &SharedShopItem::bonusContent);
    d.Field("bonusContentParam", &SharedShopItem::bonusContentParam);
}

void SharedPurchasableItemPrice::Describe(Description<SharedPurchasableItemPrice>& d) {
    d.Field("amount", &SharedPurchasableItemPrice::amount);
    d.Field("currency", &SharedPurchasableItemPrice::currency);
}

void SharedPurchasableItemReward::Describe(Description<SharedPurchasableItemReward>& d) {
    d.Field("max", &SharedPurchasableItemReward::max);
    d.Field("min", &SharedPurchasableItemReward::min);
    d.Field("type", &SharedPurchasableItemReward::type);
    d.Field("typeInfo", &SharedPurchasableItemReward::typeInfo);
}

// One matching price is enough, even beside prices in other currencies. An item without prices
// gives false.
bool SharedPurchasableItem::IsIAP() const {
    return FindBy(prices, &SharedPurchasableItemPrice::currency, "iap") != nullptr;
}

void SharedPurchasableItem::Describe(Description<SharedPurchasableItem>& d) {
    d.Field("Name", &SharedPurchasableItem::Name);
    d.Field("prices", &SharedPurchasableItem::prices);
    d.Field("rewards", &SharedPurchasableItem::rewards);
    d.Field("minimumRecordSkillRating", &SharedPurchasableItem::minimumRecordSkillRating);
    d.Field("ValueBubbleText", &SharedPurchasableItem::ValueBubbleText);
    d.Field("ValueBubbleNumber", &SharedPurchasableItem::ValueBubbleNumber);
    d.Field("IsNonConsumable", &SharedPurchasableItem::IsNonConsumable);
    d.Field("IsNonConsumableIOS", &SharedPurchasableItem::IsNonConsumableIOS);
}

void SharedCurrency::Describe(Description<SharedCurrency>& d) {
    d.Field("DefaultAmount", &SharedCurrency::DefaultAmount);
    d.Field("HoursPerUnit", &SharedCurrency::HoursPerUnit);
    d.Field("DebugSecondsPerUnit", &SharedCurrency::DebugSecondsPerUnit);
    d.Field("MaxAmount", &SharedCurrency::MaxAmount);
    d.Field("Name", &SharedCurrency::Name);
}

void SharedPurchaserSegmentationRule::Describe(Description<SharedPurchaserSegmentationRule>& d) {
    d.Field("Segment", &SharedPurchaserSegmentationRule::Segment);
    d.Field("PricePoint", &SharedPurchaserSegmentationRule::PricePoint);
    d.Field("RequiredLTVRevenue", &SharedPurchaserSegmentationRule::RequiredLTVRevenue);
    d.Field("RequiredBiggestPurchase", &SharedPurchaserSegmentationRule::RequiredBiggestPurchase);
    d.Field("RequiredPurchaseCount", &SharedPurchaserSegmentationRule::RequiredPurchaseCount);
    d.Field("AveragePurchaseMultiplierToLowerSegment",
            &SharedPurchaserSegmentationRule::AveragePurchaseMultiplierToLowerSegment);
}

void SharedPurchaserSegmentation::Describe(Description<SharedPurchaserSegmentation>& d) {
    d.Field("ProductInRelationToMultipliers", &SharedPurchaserSegmentation::ProductInRelationToMultipliers);
    // Starts at 0 in the record, so code that divides by it has to rule out 0 first.
    d.Field("ProductPriceNormalizationDivisor", &SharedPurchaserSegmentation::ProductPriceNormalizationDivisor);
    d.Field("DaysSincePurchaseToLowerSegment", &SharedPurchaserSegmentation::DaysSincePurchaseToLowerSegment);
    // Nothing here sorts the rules, so their order from lowest to highest segment has to come with
    // the data.
    d.Field("SegmentationRules", &SharedPurchaserSegmentation::SegmentationRules);
}

void SharedPlayerSkinRarity::Describe(Description<SharedPlayerSkinRarity>& d) {
    d.Field("Chance", &SharedPlayerSkinRarity::Chance);
    d.Field("Name", &SharedPlayerSkinRarity::Name);
    // This price and the daily one are optional, so an absent price stays distinct from a price of
    // 0.
    d.Field("Price", &SharedPlayerSkinRarity::Price);
    d.Field("DailyPrice", &SharedPlayerSkinRarity::DailyPrice);
}

void SharedLoginReward::Describe(Description<SharedLoginReward>& d) {
    d.Field("Id", &SharedLoginReward::Id);
    d.Field("HeaderLocalization", &SharedLoginReward::HeaderLocalization);
    d.Field("SubHeaderLocalization", &SharedLoginReward::SubHeaderLocalization);
    d.Field("Sprite", &SharedLoginReward::Sprite);
}

void SharedDailyRewards::Describe(Description<SharedDailyRewards>& d) {
    d.Field("StartRank", &SharedDailyRewards::StartRank);
}

void SharedEventCurrencyMultiplier::Describe(Description<SharedEventCurrencyMultiplier>& d) {
    d.Field("ChangeMultiplier", &SharedEventCurrencyMultiplier::ChangeMultiplier);
}

void SharedEvents::Describe(Description<SharedEvents>& d) {
    // The outer key is the event and the inner one the currency, the same order in which
    // TryGetEventCurrencyMultiplier searches.
    d.Field("CurrencyOverrides", &SharedEvents::CurrencyOverrides);
}
