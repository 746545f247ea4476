#pragma once

#include "economy/currencies/CurrencyManager.h"

class Image;
class Text;

/// The popup that tells how many coins or gems are missing. Coins it offers for gems. Gems can't be bought, since there
/// is no store, so for them it tells where they are found.
class MissingCurrencyPopupHelper : public Component {
public:
    static constexpr int leastCoinsSold = 50;

    static void Describe(Description<MissingCurrencyPopupHelper>& d);

    /// Throws for anything but coins and gems.
    void Initialize(const CurrencyDef& currency, int missing, CurrencyManager::PurchaseCallback purchaseCallback);
    void OnPurchaseButton();

private:
    void OfferCoins(int amount, CurrencyManager::PurchaseCallback purchaseCallback);

    Ref<Text> missingAmountText, amountText, buttonText;
    Ref<Image> bundleImage;
    /// What shows only for coins, and only for gems.
    std::vector<Ref<SceneObject>> coinOffer, gemAdvice;
    Function<void()> OnPurchasePressed;
};
