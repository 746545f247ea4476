#include "economy/shop/ShopPurchase.h"

#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "backend/data/Currency.h"
#include "economy/claims/Purchase.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/purchase/PurchasePopupHelper.h"
#include "economy/shop/ShopCatalogue.h"
#include "economy/slots/PurchaseChestPopupHelper.h"
#include "engine/documents/Texts.h"
#include "services/ads/VideoChest.h"
#include "services/store/Purchaser.h"
#include "ui/menu/MenuPlace.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

void AskToBuy(const ShopGoods& goods);

bool IsChest(const ShopGoods& goods) {
    return goods.look.category == ShopController::ShopCategory::CHESTS;
}

void OnBought(const ShopGoods& goods, const MenuPlace& place) {
    const bool isPaidInGems = goods.currency == Currency::gems;
    ShopController::OnPurchasedItem.Raise(goods.look, isPaidInGems ? "gems" : "coins");
    if (!IsChest(goods) || place.IsLeft())
        return;
    ChestOpenMenuController::PreparePurchasableChest(goods.look.itemID);
    ChestOpenMenuController::OnOpenChest(isPaidInGems ? goods.look.priceValue : 0);
}

void Buy(const ShopGoods& goods) {
    if (!ShopCatalogue::IsStillSold(goods))
        return EconomyCall::ShowError("SHOP_DEAL_OVER");
    const auto send = [goods](HttpCallback reply) {
        if (goods.IsDeal())
            DailyDealManager::Instance()->PurchaseDailyDeal(goods.look.itemID, std::move(reply));
        else
            Backend::Instance()->Purchase(goods.look.itemID, std::move(reply));
    };
    const auto onEnd = [goods, place = MenuPlace()](bool bought) {
        if (bought)
            OnBought(goods, place);
    };
    Purchase{.owner = ShopController::Instance(),
             .prices = {{goods.currency, goods.look.priceValue}},
             .onTopUp = [goods](bool) { AskToBuy(goods); },
             .send = send,
             .onEnd = onEnd}
        .Start();
}

void AskToBuy(const ShopGoods& goods) {
    const bool isChest = IsChest(goods);
    const auto fill = [&](const Ref<PopupController>& popup) {
        popup->SetHeader(Texts::Of("POPUP_TITLE_PURCHASE")).SetContentText(isChest ? goods.look.header : "");
        if (isChest)
            popup->Get<PurchaseChestPopupHelper>()->SetData(goods.look);
        else
            popup->Get<PurchasePopupHelper>()->SetData(goods.look);
    };
    PopupManager::Instance()->OpenPopup(isChest ? "PurchaseChestPopup" : PurchasePopupHelper::popupName, fill,
                                        [goods](bool confirmed) {
                                            if (confirmed)
                                                Buy(goods);
                                        });
}

} // namespace

void ShopPurchase::Press(const ShopGoods& goods) {
    if (MenuTutorialController::FtueGatesActive())
        return;
    if (!OnlineChecker::IsBackendAvailable())
        EconomyCall::ShowError("ERRORPOPUP_PURCHASE_NO_CONNECTION");
    else if (goods.open)
        goods.open();
    else if (goods.IsVideoChest())
        VideoChest::Open(goods.look.itemID, "shop_video_chest_button");
    else if (goods.IsStoreProduct())
        Purchaser::Instance()->BuyProductID(goods.look.itemID);
    else
        AskToBuy(goods);
}
