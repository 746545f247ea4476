#include "garage/panels/BlueprintOffer.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "economy/claims/Purchase.h"
#include "economy/currencies/CurrencyManager.h"
#include "economy/purchase/PurchasePopupHelper.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "garage/panels/KartUnlockMenuController.h"
#include "garage/panels/KartUnlockProgress.h"
#include "garage/scene/GarageController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "ui/menu/MenuPlace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

ShopItemVisualDef LookOfBlueprint(const KartDef& kart, const SharedPurchasableItem& item) {
    const auto& price = item.prices.front();
    ShopItemVisualDef look;
    look.itemID = kart.kartID;
    look.itemSprite = kart.kartIcon;
    look.priceAmount = std::to_string(price.amount);
    look.priceValue = price.amount;
    if (const Ref<CurrencyDef> currency = CurrencyManager::Instance()->GetCurrencyDef(price.currency))
        look.costSprite = currency->CurrencyIcon;
    look.rewards.emplace_back().type = item.rewards.front().type;
    return look;
}

void BuyBlueprint(const std::string& kartID, const Purchase::Price& price) {
    const auto onEnd = [kartID, place = MenuPlace()](bool) {
        // Also after an error: the purchase may have gone through with its replies lost.
        if (place.IsLeft() || !KartManager::Instance()->GetKartDef(kartID)->IsUnLocked())
            return;
        User::Me()->UnlockedCar.clear();
        KartUnlockMenuController::unlockedKart = kartID;
        MenuStateController::OpenMenu(Menus::kartUnlocked);
    };
    Purchase{.owner = GarageController::Instance(),
             .prices = {price},
             .onTopUp = [kartID](bool) { BlueprintOffer::Show(kartID); },
             .send = [kartID](HttpCallback reply) { Backend::Instance()->PurchaseBlueprint(kartID, std::move(reply)); },
             .onEnd = onEnd}
        .Start();
}

} // namespace

void BlueprintOffer::Show(const std::string& kartID) {
    const SharedPurchasableItem* item =
        FindBy(Shared::sharedData().PurchasableItems, &SharedPurchasableItem::Name, "blueprint");
    if (!item || item->prices.empty() || item->rewards.empty())
        return;
    const KartDef& kart = *KartManager::Instance()->GetKartDef(kartID);
    const auto fill = [&](const Ref<PopupController>& popup) {
        const KartUnlockProgress progress = KartUnlockProgress::Of(kartID);
        PurchasePopupHelper& offer = *popup->Get<PurchasePopupHelper>();
        offer.SetBlueprintAmount(progress.owned, progress.needed);
        offer.SetData(LookOfBlueprint(kart, *item));
        popup->SetHeader(Texts::Format(Texts::Of("BLUEPRINT_OF_KART"), kart.GetLocalizedName())).SetContentText("");
    };
    const Purchase::Price price{item->prices.front().currency, item->prices.front().amount};
    PopupManager::Instance()->OpenPopup(PurchasePopupHelper::popupName, fill, [kartID, price](bool confirmed) {
        if (confirmed)
            BuyBlueprint(kartID, price);
    });
}
