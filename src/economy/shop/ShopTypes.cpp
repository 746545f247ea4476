#include "economy/shop/ShopController.h"
#include "economy/shop/ShopItemController.h"
#include "economy/shop/SponsorChestButton.h"
#include "engine/describe/Types.h"

void AddShopTypes(Types& types) {
    types.Add<ShopController>();
    types.Add<ShopItemController>();
    types.Add<SponsorChestButton>();
}
