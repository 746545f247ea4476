#include "garage/panels/BlueprintOffer.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/claims/Purchase.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "garage/panels/KartUnlockMenuController.h"
#include "garage/panels/KartUnlockProgress.h"
#include "garage/scene/GarageController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

void BuyBlueprint(const std::string& kartID, const Purchase::Price& price) {
    const auto onEnd = [kartID](bool) {
        // Also after an error: the purchase may have gone through with its replies lost.
        if (!KartManager::Instance()->GetKartDef(kartID)->IsUnLocked())
            return;
        User::Me()->UnlockedCar.clear();
        KartUnlockMenuController::unlockedKart = kartID;
        MenuStateController::OpenMenu("KART_UNLOCKED");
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
    const Purchase::Price price{item->prices.front().currency, item->prices.front().amount};
    const std::string cost = fmt::format("<sprite=\"{}\" index=0> {}", price.currency, price.amount);
    PopupManager::Instance()->ConfirmationPopup(cost, kart.GetLocalizedName(), [kartID, price](bool confirmed) {
        if (confirmed)
            BuyBlueprint(kartID, price);
    });
}
