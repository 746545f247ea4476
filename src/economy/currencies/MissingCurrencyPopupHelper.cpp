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

bool IsPackOf(std::string_view currency, const SharedPurchasableItem& item) {
    if (currency == Currency::coins)
        return item.Name.starts_with("coins");
    return item.Name.contains("com.orvalis.vantor_gems") && Purchaser::IsValidProduct(item.Name);
}

/// The smallest of the shop's packs that holds so much, or else the largest. Null without any.
const SharedPurchasableItem* PackFor(int missing, std::string_view currency) {
    const auto amountIn = [](const SharedPurchasableItem* pack) { return pack->rewards.at(0).min; };
    std::vector<const SharedPurchasableItem*> packs;
    for (const SharedPurchasableItem& item : Shared::sharedData().PurchasableItems)
        if (IsPackOf(currency, item))
            packs.push_back(&item);
    if (packs.empty())
        return nullptr;
    std::ranges::stable_sort(packs, {}, amountIn);
    const auto enough = std::ranges::lower_bound(packs, missing, {}, amountIn);
    return enough == packs.end() ? packs.back() : *enough;
}

Ref<Sprite> PictureOf(const SharedPurchasableItem* pack) {
    const auto* tile = pack ? FindBy(Shared::sharedData().ShopItems, &SharedShopItem::ItemID, pack->Name) : nullptr;
    return tile ? ShopController::GetRewardSprite(tile->Sprite) : nullptr;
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
    // Coins are sold by the piece, so their pack only lends its picture.
    const SharedPurchasableItem* pack = PackFor(missing, currency.CurrencyID);
    const Ref<Sprite> picture = PictureOf(pack);
    bundleImage->SetSprite(picture ? picture : currency.CurrencyIconLarge);
    for (const Ref<SceneObject>& piece : offer)
        piece->SetActive(isCoins || pack);
    for (const Ref<SceneObject>& piece : gemAdvice)
        piece->SetActive(!isCoins && !pack);
    OnPurchasePressed = nullptr;
    if (isCoins)
        OfferCoins(std::max(missing, leastCoinsSold), std::move(purchaseCallback));
    else if (pack)
        OfferGems(*pack, std::move(purchaseCallback));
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
