#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/describe/TypeOf.h"
#include "engine/math/Decimal.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Chests, shop and currencies, as the client previews and prices them. What is really granted, the backend decides.

struct SharedChestDrop {
    /// Certain from 1 on.
    float chance = 0;
    int max = 0;
    int min = 0;
    std::string type;
    std::string typeInfo;
    std::string skinName;
    std::string carSkinName;
    std::string carName;
    std::string emoteName;
    std::string partName;

    static void Describe(Description<SharedChestDrop>& d);
};

struct SharedChestType {
    bool AutoClaim = false;
    bool CanClaimOnce = false;
    /// Groups of possible drops.
    std::vector<std::vector<SharedChestDrop>> Drops;
    std::string Name;
    std::string FriendlyName;
    int Scratches = 0;
    bool UseRewardMultiplier = false;
    int WaitSeconds = 0;
    std::string ChestVisuals;
    /// The token that lets a video open this chest.
    std::string VideoCurrency;

    /// The first drop of that type in any letter case, or null.
    const SharedChestDrop* TryFindDropOfType(std::string_view type) const;
    static void Describe(Description<SharedChestType>& d);
};

struct SharedShopItem {
    std::string Category;
    std::string Header;
    std::string ItemID;
    std::string Sprite;
    std::vector<std::string> bonusContent;
    std::vector<std::string> bonusContentParam;

    static SharedShopItem CopyFrom(const SharedShopItem& copyFrom) { return copyFrom; }
    static void Describe(Description<SharedShopItem>& d);
};

struct SharedPurchasableItemPrice {
    int amount = 0;
    /// A balance, or "iap" for real money.
    std::string currency;

    SharedPurchasableItemPrice Copy() const { return *this; }
    static void Describe(Description<SharedPurchasableItemPrice>& d);
};

struct SharedPurchasableItemReward {
    int max = 0;
    int min = 0;
    std::string type;
    std::string typeInfo;

    SharedPurchasableItemReward Copy() const { return *this; }
    static void Describe(Description<SharedPurchasableItemReward>& d);
};

/// A store item. Like every record it is a value: a copy has prices and rewards of its own.
struct SharedPurchasableItem {
    std::string Name;
    std::vector<SharedPurchasableItemPrice> prices;
    std::vector<SharedPurchasableItemReward> rewards;
    int minimumRecordSkillRating = 0;
    std::string ValueBubbleText;
    std::string ValueBubbleNumber;
    bool IsNonConsumable = false;
    bool IsNonConsumableIOS = false;

    /// The store sells it.
    bool IsIAP() const;
    bool GetPlatformSpecificNonConsumable() const { return IsNonConsumable; }
    static SharedPurchasableItem CopyFrom(const SharedPurchasableItem& copyFrom) { return copyFrom; }
    static void Describe(Description<SharedPurchasableItem>& d);
};

struct SharedCurrency {
    int DefaultAmount = 0;
    int HoursPerUnit = 0;
    int DebugSecondsPerUnit = 0;
    int MaxAmount = 0;
    std::string Name;

    static void Describe(Description<SharedCurrency>& d);
};

struct SharedPurchaserSegmentationRule {
    std::string Segment;
    int PricePoint = 0;
    Decimal RequiredLTVRevenue;
    Decimal RequiredBiggestPurchase;
    int RequiredPurchaseCount = 0;
    Decimal AveragePurchaseMultiplierToLowerSegment;

    static void Describe(Description<SharedPurchaserSegmentationRule>& d);
};

struct SharedPurchaserSegmentation {
    std::string ProductInRelationToMultipliers;
    int ProductPriceNormalizationDivisor = 0;
    int DaysSincePurchaseToLowerSegment = 0;
    /// From the lowest segment to the highest.
    std::vector<SharedPurchaserSegmentationRule> SegmentationRules;

    static void Describe(Description<SharedPurchaserSegmentation>& d);
};

/// The gem prices of character cosmetics of one rarity. Without a price they can't be bought.
struct SharedPlayerSkinRarity {
    float Chance = 0;
    std::string Name;
    std::optional<int> Price;
    std::optional<int> DailyPrice;

    static void Describe(Description<SharedPlayerSkinRarity>& d);
};

struct SharedLoginReward {
    std::string Id;
    std::string HeaderLocalization;
    std::string SubHeaderLocalization;
    std::string Sprite;

    static void Describe(Description<SharedLoginReward>& d);
};

struct SharedDailyRewards {
    int StartRank = 0;

    static void Describe(Description<SharedDailyRewards>& d);
};

struct SharedEventCurrencyMultiplier {
    /// Counts only when it is above 0.
    int ChangeMultiplier = 0;

    static void Describe(Description<SharedEventCurrencyMultiplier>& d);
};

struct SharedEvents {
    /// By event, then by balance.
    OrderedMap<std::string, OrderedMap<std::string, SharedEventCurrencyMultiplier>> CurrencyOverrides;

    /// Null when the event leaves that balance alone.
    const SharedEventCurrencyMultiplier* TryGetEventCurrencyMultiplier(const std::string& eventName,
                                                                       const std::string& currency) const;

    static void Describe(Description<SharedEvents>& d);
};
