#pragma once

#include "backend/data/Rarity.h"
#include "engine/base/Ref.h"
#include "engine/math/Color.h"

#include <optional>
#include <string>
#include <vector>

class Sprite;
struct SharedShopItem;

/// There is no shop screen yet: so far this is how the screens that sell something describe it to each other.
class ShopController {
public:
    enum class ShopCategory { COINS, DIAMONDS, CHESTS, SPECIAL, DAILYDEALS };
    enum class SubCategory { BIG, SMALL };

    /// One thing that can be bought. Everybody fills the fields that they need.
    struct ShopItemVisualDef {
        struct ShopReward {
            int min = 0;
            int max = 0;
            /// "CURRENCY", "SKIN", "PART" and so on.
            std::string type;
            /// Which currency, skin or part.
            std::string typeInfo;
        };

        std::string itemID;
        ShopCategory category = ShopCategory::COINS;
        SubCategory subCategory = SubCategory::BIG;
        Ref<Sprite> itemSprite;
        Color spriteColor = Color::white;
        std::string header;
        /// The price as it is shown, and as a number.
        std::string priceAmount;
        int priceValue = 0;
        Ref<Sprite> costSprite;
        std::string valueBubbleText;
        std::string bonusContent;
        std::optional<::Rarity> Rarity;
        bool hideHeader = false;
        std::vector<ShopReward> rewards, chestRewards;
        /// It can be had now.
        bool active = true;
    };

    /// One line for each bonus, with a dash before it if there are several.
    static std::string FormatProductBonusContent(const SharedShopItem& entry);
};

using ShopItemVisualDef = ShopController::ShopItemVisualDef;
using ShopReward = ShopItemVisualDef::ShopReward;
