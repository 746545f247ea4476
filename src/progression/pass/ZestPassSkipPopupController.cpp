#include "progression/pass/ZestPassSkipPopupController.h"

#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "backend/data/Currency.h"
#include "backend/data/SharedData.h"
#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "economy/claims/Purchase.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "progression/pass/ZestPassManager.h"
#include "ui/popups/PopupManager.h"

void ZestPassSkipPopupController::Describe(Description<ZestPassSkipPopupController>& d) {
    d.Field("currencyText", &ZestPassSkipPopupController::currencyText, Mark::Required);
    d.Field("promoImage", &ZestPassSkipPopupController::promoImage, Mark::Required);
    d.Method("PurchaseSkip", &ZestPassSkipPopupController::PurchaseSkip);
}

void ZestPassSkipPopupController::OnEnable() {
    RichTextExtensions::SetCurrencyText(*currencyText, ZestPassManager::GetSkipPrice());
    if (ZestPassManager::Instance()->CurrentZestPass())
        promoImage->SetSprite(ZestPassManager::Instance()->GetCurrentPromoSprite());
}

void ZestPassSkipPopupController::PurchaseSkip() {
    const int price = ZestPassManager::GetSkipPrice();
    const SharedZestPassSeason* pass = ZestPassManager::Instance()->CurrentZestPass();
    if (price < 0 || !pass)
        return Log::Error("Could not find Zest Pass skip price, skipping purchase!");
    if (!OnlineChecker::IsBackendAvailable())
        return EconomyCall::ShowError("ERRORPOPUP_PURCHASE_NO_CONNECTION");
    const auto onEnd = [](bool bought) {
        // These tokens weren't earned, so they don't fly in later.
        User::Me()->CacheZestPassFreeTokens();
        User::Me()->CacheEarnedZestPassToken();
        OnPurchaseFinished.Raise(bought);
    };
    Purchase{.owner = this,
             .prices = {{Currency::gems, price}},
             .onTopUp = [](bool) { PopupManager::Instance()->OpenPopup(popupName); },
             .send = [season = pass->Season](
                         HttpCallback reply) { Backend::Instance()->PurchaseZestPassSkip(season, std::move(reply)); },
             .onEnd = onEnd}
        .Start();
}
