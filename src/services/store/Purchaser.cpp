#include "services/store/Purchaser.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "services/platform/Services.h"
#include "services/platform/StoreService.h"

#include <algorithm>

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
