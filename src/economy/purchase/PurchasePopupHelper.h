#pragma once

#include "economy/shop/ShopController.h"
#include "engine/scene/Component.h"

class CharacterCustomizationDef;
class CharacterDef;
class Image;
class KartDisplay;
class KartPartCounter;
class Text;

/// Fills "PurchasePopup", which asks whether to buy something: a part with its progress, an item on the player's own
/// driver, a kart with its blueprints, or anything else as a card. The popup's close callback tells the answer.
class PurchasePopupHelper : public Component {
public:
    static constexpr const char* popupName = "PurchasePopup";

    static void Describe(Description<PurchasePopupHelper>& d);
    /// Puts the item on, and takes off whatever would hide it.
    static void DressToShow(CharacterDef& driver, const Ref<CharacterCustomizationDef>& item);

    /// For a kart; before `SetData`.
    void SetBlueprintAmount(int amount, int requiredAmount);
    void SetData(const ShopItemVisualDef& look);

    void OnDisable() override;

private:
    void SetBuyButton(const ShopItemVisualDef& look) const;
    void ShowCard(const ShopItemVisualDef& look) const;
    void ShowPart(const ShopReward& part) const;
    void PreviewSkin(const ShopReward& skin) const;
    void PreviewKart(const std::string& kartID) const;

    /// The card, which every layout has.
    Ref<Image> rarityImage, icon;
    Ref<Text> rarityText, nameText, reward;
    Ref<Image> rewardIcon;
    Ref<Sprite> plainBackground;
    Ref<Text> price;
    Ref<Image> priceIcon;

    Ref<KartPartCounter> partCounter;
    /// What shows a driver or a kart, and the place of each in it.
    Ref<SceneObject> previewRoot, characterRoot;
    Ref<KartDisplay> kartDisplay;
    Ref<SceneObject> blueprintRoot;
    Ref<Text> bluePrintText;
    Ref<Image> unlockProgressBar;

    int bluePrintAmount = 0, bluePrintRequired = 0;
};
