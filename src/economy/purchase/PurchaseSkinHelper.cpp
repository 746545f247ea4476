/*
 * Offers one driver item for gems and puts it on once it is owned. `SetCustomizationDef` fixes the
 * item and the price shown; `OpenPopup` asks for confirmation with that price, and `Buy` compares
 * it with the current one before it starts the purchase. Whatever the outcome, ownership then
 * decides whether the item is worn and the offer disappears.
 */
#include "economy/purchase/PurchaseSkinHelper.h"

#include "backend/client/Backend.h"
#include "core/widgets/AnimatedButton.h"
#include "economy/claims/EconomyCall.h"
#include "economy/claims/Purchase.h"
#include "economy/currencies/CurrencyManager.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/purchase/PurchasePopupHelper.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "garage/drivers/CharacterSelector.h"
#include "garage/drivers/Wardrobe.h"
#include "garage/scene/GarageController.h"
#include "startup/assets/CommonAssetManager.h"
#include "ui/marks/NewItemNotificationController.h"
#include "ui/popups/PopupManager.h"

void PurchaseSkinHelper::Describe(Description<PurchaseSkinHelper>& d) {
    d.Field("propImage", &PurchaseSkinHelper::propImage, Mark::Required);
    d.Field("rarityImage", &PurchaseSkinHelper::rarityImage, Mark::Required);
    d.Field("priceText", &PurchaseSkinHelper::priceText, Mark::Required);
    d.Field("dailyDeal", &PurchaseSkinHelper::dailyDeal, Mark::Required);
    d.Field("button", &PurchaseSkinHelper::button, Mark::Required);
    d.Method("OpenPopup", &PurchaseSkinHelper::OpenPopup);
}

void PurchaseSkinHelper::SetCustomizationDef(const Ref<CharacterCustomizationDef>& item) {
    const DailyDealManager& deals = *DailyDealManager::Instance();
    // Empty if the item has no gem price. The stored price is then 0, but the button is disabled
    // and the text calls the item limited.
    const std::optional<int> gems = deals.GetPropPrice(item->name, item->rarity);
    currentDef = item;
    price = gems.value_or(0);
    // The badge needs both a price and a place among today's deals.
    dailyDeal->SetActive(gems && deals.GetDailyPropIndex(item->name) >= 0);
    propImage->SetSprite(item->menuIcon);
    propImage->SetColor(item->GetSpriteColor());
    rarityImage->SetSprite(CommonAssetManager::Instance()->LookOf(item->rarity).BackgroundSprite);
    priceText->SetText(gems ? fmt::format(R"({} <sprite="diamonds" index=0>)", price) : Texts::Of("SHOP_LIMITED_ITEM"));
    button->SetInteractable(gems.has_value());
    button->LoadColorStates();
}

void PurchaseSkinHelper::OpenPopup() {
    const ShopItemVisualDef look{.itemID = currentDef->name,
                                 .itemSprite = currentDef->menuIcon,
                                 .priceAmount = std::to_string(price),
                                 .priceValue = price,
                                 .costSprite =
                                     CurrencyManager::Instance()->GetCurrencyDef(Currency::gems)->CurrencyIcon,
                                 .Rarity = currentDef->rarity,
                                 .rewards = {{.type = "SKIN", .typeInfo = currentDef->name}}};
    const auto fill = [&](const Ref<PopupController>& popup) {
        popup->Get<PurchasePopupHelper>()->SetData(look);
        popup->SetHeader(Texts::Of("POPUP_TITLE_PURCHASE")).SetContentText(look.header);
    };
    // The component may be gone by the time the popup closes, so the handle is tested before use.
    PopupManager::Instance()->OpenPopup(PurchasePopupHelper::popupName, fill, [self = Ref(this)](bool confirmed) {
        if (self && confirmed)
            self->Buy();
    });
}

/// At midnight a deal ends, also while somebody thinks about it.
bool PurchaseSkinHelper::IsPriceStillRight() const {
    const DailyDealManager& deals = *DailyDealManager::Instance();
    const bool isDeal = deals.GetDailyPropIndex(currentDef->name) >= 0;
    // A deal also needs `AreDealsCertain`. If 80 gems were shown and the item now costs 100, the
    // comparison fails; it fails as well if there is no price any more, since an empty optional
    // equals no number.
    return (!isDeal || deals.AreDealsCertain()) && deals.GetPropPrice(currentDef->name, currentDef->rarity) == price;
}

void PurchaseSkinHelper::Buy() {
    if (!IsPriceStillRight()) {
        // Loads the new price into the card before the error appears, and returns without starting
        // a purchase. The next tap then offers the current price.
        SetCustomizationDef(currentDef);
        return EconomyCall::ShowError("SHOP_DEAL_OVER");
    }
    // The item and its name are captured now, because `SetCustomizationDef` may replace
    // `currentDef` before the reply. After a top-up the popup opens again, so the player confirms
    // anew and the price is checked once more.
    Purchase{.owner = this,
             .prices = {{Currency::gems, price}},
             .onTopUp = [this](bool) { OpenPopup(); },
             .send = [id = currentDef->name](HttpCallback reply) { Backend::Instance()->PurchaseSkin(id, reply); },
             // Whatever is told: an earlier try may have gone through unseen.
             .onEnd = [this, item = currentDef](bool) { WearIfOwned(item); }}
        .Start();
}

void PurchaseSkinHelper::WearIfOwned(const Ref<CharacterCustomizationDef>& item) {
    // Asks the wardrobe instead of the purchase's result. An item that is not owned leaves the
    // offer standing for another try.
    if (!Wardrobe::CanWear(*item))
        return;
    NewItemNotificationController::Instance()->CustomizationItemSeen(item->name);
    GarageController::Instance()->characterSelector->SelectDef(item, false);
    // The offer is hidden before the event is raised, so listeners find the item selected and this
    // object inactive.
    object->SetActive(false);
    OnPurchased.Raise();
}
