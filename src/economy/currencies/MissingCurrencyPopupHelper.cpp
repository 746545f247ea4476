#include "economy/currencies/MissingCurrencyPopupHelper.h"

#include "core/RichTextExtensions.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "ui/popups/PopupController.h"

namespace {

std::string WithIcon(int amount, std::string_view currency) {
    return fmt::format(R"({} <sprite="{}" index=0>)", RichTextExtensions::GetCurrencyString(amount), currency);
}

} // namespace

void MissingCurrencyPopupHelper::Describe(Description<MissingCurrencyPopupHelper>& d) {
    d.Field("missingAmountText", &MissingCurrencyPopupHelper::missingAmountText, Mark::Required);
    d.Field("amountText", &MissingCurrencyPopupHelper::amountText, Mark::Required);
    d.Field("bundleImage", &MissingCurrencyPopupHelper::bundleImage, Mark::Required);
    d.Field("buttonText", &MissingCurrencyPopupHelper::buttonText, Mark::Required);
    d.Field("coinOffer", &MissingCurrencyPopupHelper::coinOffer);
    d.Field("gemAdvice", &MissingCurrencyPopupHelper::gemAdvice);
    d.Method("OnPurchaseButton", &MissingCurrencyPopupHelper::OnPurchaseButton);
}

void MissingCurrencyPopupHelper::Initialize(const CurrencyDef& currency, int missing,
                                            CurrencyManager::PurchaseCallback purchaseCallback) {
    const bool isCoins = currency.CurrencyID == Currency::coins;
    if (!isCoins && currency.CurrencyID != Currency::gems)
        throw std::invalid_argument("Unsupported currency type in MissingCurrencyPopup");

    missingAmountText->SetText(
        Texts::Format(Texts::Of("UI_MISSING_RESOURCES"), WithIcon(missing, currency.CurrencyID)));
    bundleImage->SetSprite(currency.CurrencyIconLarge);
    for (const Ref<SceneObject>& piece : coinOffer)
        piece->SetActive(isCoins);
    for (const Ref<SceneObject>& piece : gemAdvice)
        piece->SetActive(!isCoins);
    OnPurchasePressed = nullptr;
    if (isCoins)
        OfferCoins(std::max(missing, leastCoinsSold), std::move(purchaseCallback));
}

void MissingCurrencyPopupHelper::OfferCoins(int amount, CurrencyManager::PurchaseCallback purchaseCallback) {
    amountText->SetText(WithIcon(amount, Currency::coins));
    buttonText->SetText(WithIcon(CurrencyManager::GetCoinsGemPrice(amount), Currency::gems));
    OnPurchasePressed = [amount, purchaseCallback = std::move(purchaseCallback)] {
        CurrencyManager::Instance()->PurchaseCoins(amount, purchaseCallback);
    };
}

void MissingCurrencyPopupHelper::OnPurchaseButton() {
    // Taken out first: closing calls the caller back, who may open this popup again with another offer.
    const Function<void()> purchase = std::exchange(OnPurchasePressed, nullptr);
    Get<PopupController>()->OkButton();
    if (purchase)
        purchase();
}
