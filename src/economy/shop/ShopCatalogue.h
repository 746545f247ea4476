#pragma once

#include "economy/shop/ShopController.h"
#include "engine/time/DateTime.h"

/// Something with a tile in the shop.
struct ShopGoods {
    /// What a season's pass has behind its picture.
    struct Scenery {
        Ref<Sprite> sky, foreground;
        Color glow;
    };

    ShopItemVisualDef look;
    /// What it is paid in: a balance, "video" for an advertisement, or "iap" for the store's money.
    std::string currency;
    /// In place of the question whether to buy.
    Function<void()> open;
    /// An offer's last moment.
    std::optional<DateTime> endTime;
    std::optional<Scenery> scenery;

    bool IsDeal() const { return look.category == ShopController::ShopCategory::DAILYDEALS; }
    bool IsVideoChest() const { return currency == "video"; }
    bool IsStoreProduct() const { return currency == "iap"; }
};

/// Puts together what the shop sells now: the deals of the day, the game data's items in their order, and what is on
/// offer for this player.
namespace ShopCatalogue {

std::vector<ShopGoods> Make();
/// It is still sold as that tile shows it: deals change at midnight, also under an open popup.
bool IsStillSold(const ShopGoods& goods);

} // namespace ShopCatalogue
