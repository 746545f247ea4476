#pragma once

#include "economy/currencies/CurrencyManager.h"

class Image;
class Text;
struct SharedPurchasableItem;

/// The popup that tells how many coins or gems are missing. Coins it offers for gems, and gems as a pack of the store.
/// Without a store it tells where gems are found.
class MissingCurrencyPopupHelper : public Component {
public:
    static constexpr int leastCoinsSold = 50;

    static void Describe(Description<MissingCurrencyPopupHelper>& d);

    /// Throws for anything but coins and gems.
    void Initialize(const CurrencyDef& currency, int missing, CurrencyManager::PurchaseCallback purchaseCallback);
    void OnPurchaseButton();

private:
    void OfferCoins(int amount, CurrencyManager::PurchaseCallback purchaseCallback);
    void OfferGems(const SharedPurchasableItem& pack, CurrencyManager::PurchaseCallback purchaseCallback);

    Ref<Text> missingAmountText, amountText, buttonText;
    Ref<Image> bundleImage;
    /// What shows only with something to buy, and only without.
    std::vector<Ref<SceneObject>> offer, gemAdvice;
    Function<void()> OnPurchasePressed;
};
