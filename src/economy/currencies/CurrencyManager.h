#pragma once

#include "backend/data/Currency.h"
#include "core/SingletonBehaviour.h"
#include "economy/shop/ShopController.h"
#include "engine/assets/Asset.h"

class Sprite;

/// How one currency looks.
class CurrencyDef : public Asset {
public:
    static void Describe(Description<CurrencyDef>& d);

    std::string LocalizedName() const;

    /// The name of its balance.
    std::string CurrencyID;
    bool IsTypeInfo = false;
    Ref<Sprite> CurrencyIcon, CurrencyIconLarge;
    std::string LocalizationKey;
};

/// Knows the looks of the currencies, and whether the player can pay a price.
class CurrencyManager : public SingletonBehaviour<CurrencyManager> {
public:
    using PurchaseCallback = Function<void(bool)>;

    static void Describe(Description<CurrencyManager>& d);

    /// Empty for a currency without a look.
    Ref<CurrencyDef> GetCurrencyDef(std::string_view currencyID) const;
    /// The first look, and an error in the log, for what is no currency.
    Ref<CurrencyDef> GetCurrencyDef(const ShopReward& reward) const;

    /// Whether the balance covers the amount. With `suggestPurchaseMissing`, a lack of coins or gems replaces the open
    /// popup with one that says so. `purchaseCallback` is the way back from there: it runs when that popup closes, and
    /// again when a purchase from it has ended.
    bool CheckBalance(const std::string& currency, int requiredAmount, bool suggestPurchaseMissing,
                      PurchaseCallback purchaseCallback = {});
    /// For gems.
    void PurchaseCoins(int amount, PurchaseCallback callback = {});
    /// Rounded down, but no coins are free.
    static int GetCoinsGemPrice(int amount);
    /// "5" or "5-10".
    static std::string GetRewardValueString(const ShopReward& reward);

    std::vector<Ref<CurrencyDef>> currencies;
};
