#include "economy/shop/ShopController.h"
#include "economy/shop/ShopItemController.h"
#include "engine/describe/Types.h"

void AddShopTypes(Types& types) {
    types.Add<ShopController>();
    types.Add<ShopItemController>();
}
