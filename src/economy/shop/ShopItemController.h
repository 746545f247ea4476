#pragma once

#include "economy/shop/ShopCatalogue.h"

class CountdownTimer;
class Image;
class Material;
class Text;

/// A tile of the shop.
class ShopItemController : public Component {
public:
    static void Describe(Description<ShopItemController>& d);

    const ShopItemVisualDef& Visuals() const { return goods.look; }
    void Set(const ShopGoods& newGoods);
    /// What a purchase can have changed.
    void RefreshStatus() const;
    void OnPress();
    /// An offer has ended under the player's eyes.
    void OnTimeUp() { ShopController::Instance()->Renew(); }
    /// The coins or gems that it has just brought. Does nothing for other goods.
    void FlyIntoCounter();

    void OnLateFrame() override;

private:
    void ShowScenery() const;
    void ShowPrice() const;
    /// What is free stands out.
    void SetPrice(const std::string& price, bool isFree) const;
    /// How many videos are left, or when the next one comes.
    void ShowTokens() const;
    void ShowReward() const;

    Ref<Image> backgroundImage, shopItemImage, costCurrencyIcon, priceBackground;
    Ref<Sprite> normalPriceSprite, freePriceSprite;
    Ref<Text> priceText;
    /// Each of these may be missing.
    Ref<Text> headerText, rewardText, secondaryRewardText, valueText, bonusContent, adTokenCounter;
    Ref<CountdownTimer> timerField;
    /// For a chest that a video opens. The second sprite is for players who needn't watch it.
    Ref<Material> inactiveMaterial;
    Ref<Sprite> videoSprite, noVideoSprite;
    /// For a season's pass.
    Ref<SceneObject> scenery;
    Ref<Image> sky, foreground, glow;

    ShopGoods goods;
};
