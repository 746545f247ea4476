#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class AnimatedButton;
class CharacterCustomizationDef;
class Image;
class Text;

/// The tile on the driver's screen that sells, for gems, the item that is being tried on.
class PurchaseSkinHelper : public Component {
public:
    static void Describe(Description<PurchaseSkinHelper>& d);

    void SetCustomizationDef(const Ref<CharacterCustomizationDef>& item);
    void OpenPopup();

    /// The item is the player's and is worn, and the tile has hidden itself.
    Event<> OnPurchased;

private:
    bool IsPriceStillRight() const;
    void Buy();
    void WearIfOwned(const Ref<CharacterCustomizationDef>& item);

    Ref<Image> propImage, rarityImage;
    Ref<Text> priceText;
    /// It is on sale today.
    Ref<SceneObject> dailyDeal;
    Ref<AnimatedButton> button;

    Ref<CharacterCustomizationDef> currentDef;
    int price = 0;
};
