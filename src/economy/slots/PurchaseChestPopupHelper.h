#pragma once

#include "economy/shop/ShopController.h"
#include "engine/scene/Component.h"

class Image;
class Text;

/// One row of what a chest may hold.
class RewardHelper : public Component {
public:
    static void Describe(Description<RewardHelper>& d);

    /// The row only shows if there can be any.
    void SetRange(int least, int most);

private:
    Ref<Text> rewardLabel;
};

/// Fills the popup that asks whether to buy a chest: its picture, its price, and how much of each kind it may hold.
class PurchaseChestPopupHelper : public Component {
public:
    static void Describe(Description<PurchaseChestPopupHelper>& d);

    /// The item's first reward names the chest.
    void SetData(const ShopItemVisualDef& visuals);

private:
    Ref<Image> icon, priceIcon;
    Ref<Text> price;
    Ref<RewardHelper> coins, gems, skins, paintjobs, commonParts, rareParts, epicParts, legendaryParts;
};
