#include "economy/offers/BundleHelper.h"

#include "backend/FindBy.h"
#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "economy/claims/EconomyCall.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/offers/BundleReward.h"
#include "economy/purchase/PartDisplayController.h"
#include "economy/shop/ShopController.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "services/store/Purchaser.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>
#include <ranges>

namespace {

const SharedChestType* ChestIn(const SharedPurchasableItem& item) {
    if (item.rewards.empty())
        return nullptr;
    const SharedPurchasableItemReward& reward = item.rewards[0];
    return reward.type == "DYNAMIC_CHEST"
               ? Shared::GetDynamicChestDef(reward.typeInfo)
               : FindBy(Shared::sharedData().ChestTypes, &SharedChestType::Name, reward.typeInfo);
}

/// What the first drop of each group gives. A chest with a single group promises nothing by name.
int SumOf(const SharedChestType& chest, std::string_view currency) {
    int sum = 0;
    if (chest.Drops.size() > 1)
        for (const std::vector<SharedChestDrop>& group : chest.Drops)
            if (!group.empty() && group[0].type == "CURRENCY" && group[0].typeInfo == currency)
                sum += group[0].min;
    return sum;
}

bool HoldsNewKart(const SharedChestType& chest) {
    return std::ranges::any_of(chest.Drops | std::views::join, [](const SharedChestDrop& drop) {
        return drop.type == "CAR" && !User::Me()->IsUnlocked(drop.carName);
    });
}

} // namespace

void BundleHelper::Describe(Description<BundleHelper>& d) {
    d.Field("coins", &BundleHelper::coins, Mark::Required);
    d.Field("gems", &BundleHelper::gems, Mark::Required);
    d.Field("header", &BundleHelper::header, Mark::Required);
    d.Field("valueObject", &BundleHelper::valueObject, Mark::Required);
    d.Field("valueField", &BundleHelper::valueField, Mark::Required);
    d.Field("priceField", &BundleHelper::priceField, Mark::Required);
    d.Field("oldPriceField", &BundleHelper::oldPriceField, Mark::Required);
    d.Field("bonusContent", &BundleHelper::bonusContent, Mark::Required);
    d.Field("purchaseArea", &BundleHelper::purchaseArea, Mark::Required);
    d.Field("claimedArea", &BundleHelper::claimedArea, Mark::Required);
    d.Field("containsOwnedArea", &BundleHelper::containsOwnedArea, Mark::Required);
    d.Field("productImage", &BundleHelper::productImage, Mark::Required);
    d.Field("partDisplayController", &BundleHelper::partDisplayController);
    d.Method("PurchaseBundle", &BundleHelper::PurchaseBundle);
    d.Method("Leave", &BundleHelper::Leave);
}

void BundleHelper::ColorTitle(Text& title, std::string_view productId) {
    const auto* colors =
        FindBy(Purchaser::Instance()->CustomColors(), &Purchaser::ProductTextColor::productId, productId);
    const Purchaser::ProductTextColor found = colors ? *colors : Purchaser::ProductTextColor();
    title.SetCorners({found.top, found.bottom, found.bottom, found.top});
}

void BundleHelper::ShowBundle(const std::string& productId, bool suggestPurchase) {
    bundleId = productId;
    endTime.reset();
    canClickBundle = true;
    const SharedData& data = Shared::sharedData();
    const auto* item = FindBy(data.PurchasableItems, &SharedPurchasableItem::Name, productId);
    const auto* look = FindBy(data.ShopItems, &SharedShopItem::ItemID, productId);
    const SharedChestType* chest = item && look ? ChestIn(*item) : nullptr;
    if (!chest)
        return Log::Error(fmt::format("{} is no bundle: its first reward must name a chest", productId));

    ColorTitle(*header, productId);
    header->SetText(Texts::Of(look->Header));
    productImage->SetSprite(ShopController::GetRewardSprite(look->Sprite));
    const bool listsParts = partDisplayController && PartDisplayController::ShouldVisualizeChest(*chest);
    if (partDisplayController)
        partDisplayController->object->SetActive(listsParts);
    if (listsParts)
        partDisplayController->Initialize(*chest);
    // The list says the same, and more.
    std::string bonus = listsParts ? "" : ShopController::FormatProductBonusContent(*look);
    if (HoldsNewKart(*chest))
        bonus += (bonus.empty() ? "" : " + ") + Texts::Of("REWARD_TYPE_CAR");
    bonusContent->SetText(bonus);
    bonusContent->object->SetActive(!bonus.empty());
    containsOwnedArea->SetActive(suggestPurchase && User::Me()->ChestContainsOwnedItems(*chest));
    ShowContent(*chest);
    ShowPrice(*item, suggestPurchase);
}

void BundleHelper::ShowContent(const SharedChestType& chest) {
    for (const auto& [reward, currency] : {std::pair(coins, Currency::coins), {gems, Currency::gems}}) {
        const int amount = SumOf(chest, currency);
        ShowAmount(reward, amount > 0 ? RichTextExtensions::GetCurrencyString(amount) : "");
    }
}

void BundleHelper::ShowAmount(const Ref<BundleReward>& reward, const std::string& amount) {
    reward->object->SetActive(!amount.empty());
    reward->SetRewardIconAndText({}, amount);
}

void BundleHelper::ShowPrice(const SharedPurchasableItem& item, bool suggestPurchase) const {
    purchaseArea->SetActive(suggestPurchase);
    claimedArea->SetActive(!suggestPurchase);
    const std::optional<float> value = ParseNumber<float>(item.ValueBubbleNumber);
    valueObject->SetActive(suggestPurchase && value);
    valueField->SetText(Texts::Format(Texts::Of(item.ValueBubbleText), item.ValueBubbleNumber));
    priceField->SetText(Purchaser::GetLocalPrice(item.Name));
    oldPriceField->object->Parent()->SetActive(value.has_value());
    oldPriceField->SetText(Purchaser::GetLocalPrice(item.Name, value.value_or(1)));
}

/// What has been bought flies into the counters, which have waited for that.
void BundleHelper::OnDisable() {
    const Ref<CurrencyAnimationController>& counters = CurrencyAnimationController::Instance();
    if (!claimedArea->ActiveSelf() || !counters || !counters->IsCounting())
        return;
    counters->CoinCurrencyHelper()->AddToChestItemHelperList(coins);
    counters->GemCurrencyHelper()->AddToChestItemHelperList(gems);
    counters->ExecuteAnimations();
}

void BundleHelper::PurchaseBundle() {
    OnBundleClickedButton();
    if (endTime && *endTime <= Time::UtcNow())
        return EconomyCall::ShowError("SHOP_DEAL_OVER");
    Purchaser::Instance()->BuyProductID(bundleId);
}

void BundleHelper::Leave() {
    PopupManager::Instance()->ClosePopup();
}

void BundleHelper::OnBundleClickedButton() {
    if (!std::exchange(canClickBundle, false))
        return;
    Log::Info("OnBundleClicked: " + bundleId);
    TellOfClick();
}
