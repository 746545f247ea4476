#pragma once

struct ShopGoods;

/// What follows a press on a tile of the shop: the question whether to buy, the purchase, and for a chest its cards.
namespace ShopPurchase {

void Press(const ShopGoods& goods);

} // namespace ShopPurchase
