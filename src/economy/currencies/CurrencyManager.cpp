#include "economy/currencies/CurrencyManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/claims/Purchase.h"
#include "economy/currencies/MissingCurrencyPopupHelper.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"
#include "ui/menu/MenuPlace.h"
#include "ui/popups/PopupManager.h"

void CurrencyDef::Describe(Description<CurrencyDef>& d) {
    d.Field("CurrencyID", &CurrencyDef::CurrencyID);
    d.Field("IsTypeInfo", &CurrencyDef::IsTypeInfo);
    d.Field("CurrencyIcon", &CurrencyDef::CurrencyIcon, Mark::Required);
    d.Field("CurrencyIconLarge", &CurrencyDef::CurrencyIconLarge, Mark::Required);
    d.Field("LocalizationKey", &CurrencyDef::LocalizationKey);
}

std::string CurrencyDef::LocalizedName() const {
    return Texts::Of(LocalizationKey);
}

void CurrencyManager::Describe(Description<CurrencyManager>& d) {
    d.Field("currencies", &CurrencyManager::currencies);
}

Ref<CurrencyDef> CurrencyManager::GetCurrencyDef(std::string_view currencyID) const {
    for (const Ref<CurrencyDef>& look : currencies)
        if (look->CurrencyID == currencyID)
            return look;
    return {};
}

Ref<CurrencyDef> CurrencyManager::GetCurrencyDef(const ShopReward& reward) const {
    if (Ref<CurrencyDef> look = GetCurrencyDef(reward.type == "CURRENCY" ? reward.typeInfo : reward.type))
        return look;
    Log::Error("default currency fallback");
    return currencies.at(0);
}

bool CurrencyManager::CheckBalance(const std::string& currency, int requiredAmount, bool suggestPurchaseMissing,
                                   PurchaseCallback purchaseCallback) {
    const int missing = requiredAmount - User::Me()->GetBalance(currency);
    if (missing > 0 && suggestPurchaseMissing && (currency == Currency::coins || currency == Currency::gems)) {
        PopupManager& popups = *PopupManager::Instance();
        popups.ClosePopup(true);
        // What is bought now may come late.
        const auto wayBack = [place = MenuPlace(), callback = std::move(purchaseCallback)](bool ok) {
            if (callback && !place.IsLeft())
                callback(ok);
        };
        popups.OpenPopup("MissingCurrencyPopup", {}, wayBack)
            ->Get<MissingCurrencyPopupHelper>()
            ->Initialize(*GetCurrencyDef(currency), missing, wayBack);
    }
    return missing <= 0;
}

void CurrencyManager::PurchaseCoins(int amount, PurchaseCallback callback) {
    Purchase{.owner = this,
             .prices = {{Currency::gems, GetCoinsGemPrice(amount)}},
             .onTopUp = callback,
             .send = [amount](HttpCallback reply) { Backend::Instance()->PurchaseCoins(amount, std::move(reply)); },
             .onEnd = callback}
        .Start();
}

int CurrencyManager::GetCoinsGemPrice(int amount) {
    const auto coinsPerGem = Shared::sharedData().Settings.CoinsToGemRatio;
    return coinsPerGem == 0 ? 0 : std::max(int(amount / coinsPerGem), 1);
}

std::string CurrencyManager::GetRewardValueString(const ShopReward& reward) {
    return reward.min == reward.max ? std::to_string(reward.min) : fmt::format("{}-{}", reward.min, reward.max);
}
