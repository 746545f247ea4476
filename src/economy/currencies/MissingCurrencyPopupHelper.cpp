#include "economy/currencies/MissingCurrencyPopupHelper.h"

#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "core/RichTextExtensions.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "services/store/Purchaser.h"
#include "ui/popups/PopupManager.h"

namespace {

std::string WithIcon(int amount, std::string_view currency) {
    return fmt::format(R"({} <sprite="{}" index=0>)", RichTextExtensions::GetCurrencyString(amount), currency);
}

/// The smallest pack of the store that holds so many gems, or else the largest. Null without any.
const SharedPurchasableItem* GemPackFor(int missing) {
    const auto gemsIn = [](const SharedPurchasableItem* pack) { return pack->rewards.at(0).min; };
    std::vector<const SharedPurchasableItem*> packs;
    for (const SharedPurchasableItem& item : Shared::sharedData().PurchasableItems)
        if (item.Name.contains("com.orvalis.vantor_gems") && Purchaser::IsValidProduct(item.Name))
            packs.push_back(&item);
    if (packs.empty())
        return nullptr;
    std::ranges::stable_sort(packs, {}, gemsIn);
    const auto enough = std::ranges::lower_bound(packs, missing, {}, gemsIn);
    return enough == packs.end() ? packs.back() : *enough;
}

/// Leads back to what the gems were for, unless the player has closed that in the meantime.
void BuyGemPack(const std::string& productId, const CurrencyManager::PurchaseCallback& purchaseCallback) {
    const Ref<PopupController> reopened = PopupManager::Instance()->CurrentOpenPopup();
    if (reopened && purchaseCallback) {
        const auto listener = std::make_shared<Listener>();
        *listener = Purchaser::OnSuccessfulPurchase.Add([=](const StoreProduct&) {
            Purchaser::OnSuccessfulPurchase.Remove(*listener);
            purchaseCallback(true);
        });
        reopened->closeCallback.Add([=](bool) { Purchaser::OnSuccessfulPurchase.Remove(*listener); });
    }
    Purchaser::Instance()->BuyProductID(productId);
}

} // namespace

void MissingCurrencyPopupHelper::Describe(Description<MissingCurrencyPopupHelper>& d) {
    d.Field("missingAmountText", &MissingCurrencyPopupHelper::missingAmountText, Mark::Required);
    d.Field("amountText", &MissingCurrencyPopupHelper::amountText, Mark::Required);
    d.Field("bundleImage", &MissingCurrencyPopupHelper::bundleImage, Mark::Required);
    d.Field("buttonText", &MissingCurrencyPopupHelper::buttonText, Mark::Required);
    d.Field("offer", &MissingCurrencyPopupHelper::offer);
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
    const SharedPurchasableItem* gemPack = isCoins ? nullptr : GemPackFor(missing);
    for (const Ref<SceneObject>& piece : offer)
        piece->SetActive(isCoins || gemPack);
    for (const Ref<SceneObject>& piece : gemAdvice)
        piece->SetActive(!isCoins && !gemPack);
    OnPurchasePressed = nullptr;
    if (isCoins)
        OfferCoins(std::max(missing, leastCoinsSold), std::move(purchaseCallback));
    else if (gemPack)
        OfferGems(*gemPack, std::move(purchaseCallback));
}

void MissingCurrencyPopupHelper::OfferCoins(int amount, CurrencyManager::PurchaseCallback purchaseCallback) {
    amountText->SetText(WithIcon(amount, Currency::coins));
    buttonText->SetText(WithIcon(CurrencyManager::GetCoinsGemPrice(amount), Currency::gems));
    OnPurchasePressed = [amount, purchaseCallback = std::move(purchaseCallback)] {
        CurrencyManager::Instance()->PurchaseCoins(amount, purchaseCallback);
    };
}

void MissingCurrencyPopupHelper::OfferGems(const SharedPurchasableItem& pack,
                                           CurrencyManager::PurchaseCallback purchaseCallback) {
    if (const auto* tile = FindBy(Shared::sharedData().ShopItems, &SharedShopItem::ItemID, pack.Name))
        bundleImage->SetSprite(ShopController::GetRewardSprite(tile->Sprite));
    amountText->SetText(WithIcon(pack.rewards.at(0).min, Currency::gems));
    buttonText->SetText(Purchaser::GetLocalPrice(pack.Name));
    OnPurchasePressed = [id = pack.Name, purchaseCallback = std::move(purchaseCallback)] {
        BuyGemPack(id, purchaseCallback);
    };
}

void MissingCurrencyPopupHelper::OnPurchaseButton() {
    // Taken out first: closing calls the caller back, who may open this popup again with another offer.
    const Function<void()> purchase = std::exchange(OnPurchasePressed, nullptr);
    Get<PopupController>()->OkButton();
    if (purchase)
        purchase();
}
