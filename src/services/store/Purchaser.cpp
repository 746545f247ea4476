#include "services/store/Purchaser.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/documents/Texts.h"
#include "services/platform/Services.h"
#include "ui/tooltips/ToolTipManager.h"

#include <algorithm>

bool Purchaser::IsValidProduct(const std::string& productId) {
    const StoreProduct* product = Services::store->Find(productId);
    return product && product->isAvailable && product->localPrice > Decimal();
}

std::string Purchaser::GetLocalPrice(const std::string& productId) {
    const StoreProduct* product = Services::store->Find(productId);
    return product ? product->localPriceText : "";
}

bool Purchaser::IsProductPurchased(std::string_view id) {
    return std::ranges::count(User::Me()->PurchasedIaps, id) > 0;
}

bool Purchaser::IsAnyProductPurchased(bool includePreRegistrationReward) {
    const std::string& reward = Shared::sharedData().Settings.PreRegRewardId;
    return std::ranges::any_of(User::Me()->PurchasedIaps,
                               [&](const std::string& id) { return includePreRegistrationReward || id != reward; });
}

void Purchaser::BuyProductID(const std::string& productId) {
    Log::Info("BuyProductID: Trying to purchase: " + productId);
    if (Shared::sharedData().Settings.DisableIapAndroid)
        return ToolTipManager::Instance()->OpenToolTip(Texts::Of("STORE_CLOSED"));
    const StoreProduct* product = Services::store->Find(productId);
    if (!product || !product->isAvailable)
        return Log::Error("BuyProductID: FAIL. Not purchasing product, either is not found or is not available.");
    const StoreProduct begun = *product;
    Services::store->Buy(productId);
    OnBeginPurchase.Raise(begun);
}
