#pragma once

#include "backend/data/Rarity.h"
#include "core/widgets/RowPool.h"
#include "engine/base/Event.h"
#include "engine/math/Color.h"
#include "engine/math/Vectors.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

class AdButton;
class CountdownTimer;
class ScrollView;
class ShopItemController;
class Sprite;
class Toggle;
struct ShopGoods;
struct StoreProduct;
struct SharedShopItem;

/// The screen on which everything is sold. Its page has a section for each category, and scrolls sideways; the tabs
/// above follow it, and lead to the sections. What is for sale comes from `ShopCatalogue`.
class ShopController : public Component {
public:
    static constexpr const char* menuState = "SHOP";

    enum class ShopCategory { COINS, DIAMONDS, CHESTS, SPECIAL, DAILYDEALS };
    /// The upper and the lower row of a section.
    enum class SubCategory { BIG, SMALL };

    /// One thing that can be bought, as the screens that sell something describe it to each other. Everybody fills the
    /// fields that they need.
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

    /// What was bought, and "gems" or "coins".
    static inline Event<ShopItemVisualDef, std::string> OnPurchasedItem;
    /// Where the next opening leads. Without one the shop opens where something is free, or else at its beginning.
    static inline std::optional<ShopCategory> JumpToCategory;

    static void Describe(Description<ShopController>& d);
    /// Empty while the screen has not been made.
    static const Ref<ShopController>& Instance() { return instance; }

    /// One line for each bonus, with a dash before it if there are several.
    static std::string FormatProductBonusContent(const SharedShopItem& entry);
    /// A picture of the shop, or a chest. Empty if there is none.
    static Ref<Sprite> GetRewardSprite(const std::string& name);

    void SelectCategory(ShopCategory category);
    /// Lays everything out anew.
    void CreatePurchasables();
    /// The same under the player's eyes: the section that they look at stays in its place.
    void Renew();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Section {
        ShopCategory category = ShopCategory::COINS;
        Ref<SceneObject> root;
        Ref<Toggle> tab;
        /// Special offers are as high as both.
        RowPool upper, lower;

        static void Describe(Description<Section>& d);
    };

    static inline Ref<ShopController> instance;

    static void Fill(Section& section, std::span<const ShopGoods> all);
    void ForEachTile(const Function<void(ShopItemController&)>& visit) const;
    void OnBackendUpdate();
    void OnSuccessfulPurchase(const StoreProduct& product);
    void OnGoodsPurchased(const ShopItemVisualDef& item, const std::string&) { ShowGain(item.itemID); }
    void ShowGain(const std::string& itemID) const;
    Routine ScrollShop(Section section);
    /// The position at which the section lies in the middle of the view, or as near as can be.
    float AlignmentOf(const Section& section) const;
    void OnScrolled(Vec2 position);

    std::vector<Section> sections;
    Ref<ScrollView> scrollview;
    Ref<CountdownTimer> dailyTimer;
    Ref<SceneObject> sundaySaleText;
    /// For who has bought nothing yet.
    Ref<SceneObject> noCommercialsAd;
    Ref<AdButton> resetPropsButton, resetPartsButton;

    RoutineHandle scrolling;
};

using ShopItemVisualDef = ShopController::ShopItemVisualDef;
using ShopReward = ShopItemVisualDef::ShopReward;
