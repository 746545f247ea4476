#include "economy/shop/ShopCatalogue.h"

#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/currencies/CurrencyManager.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/offers/OfferController.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"
#include "kart/data/PartDef.h"
#include "presentation/characters/CharacterBuilder.h"
#include "progression/pass/ZestPassManager.h"
#include "services/store/Purchaser.h"

#include <algorithm>

namespace {

using enum ShopController::ShopCategory;

void SetPrice(ShopGoods& goods, int amount, const std::string& currency) {
    goods.currency = currency;
    goods.look.priceValue = amount;
    if (amount > 0)
        goods.look.priceAmount = std::to_string(amount);
    if (const Ref<CurrencyDef> look = CurrencyManager::Instance()->GetCurrencyDef(currency))
        goods.look.costSprite = look->CurrencyIcon;
}

bool IsForSale(const SharedPurchasableItem& item) {
    if (item.prices.size() != 1 || item.rewards.empty() || item.minimumRecordSkillRating > User::BestSkillRating())
        return false;
    return item.prices[0].currency != "iap" || Purchaser::IsValidProduct(item.Name);
}

void AddProps(std::vector<ShopGoods>& all) {
    const DailyDealManager& deals = *DailyDealManager::Instance();
    for (int i = 0; i < std::ssize(deals.DailyPropIDs()); ++i) {
        const std::string& id = deals.DailyPropIDs()[i];
        const Ref<CharacterCustomizationDef> item = CharacterBuilder::Instance()->GetCharacterCustomizationDef(id);
        if (!item) {
            Log::Error("Customization definition not found with ID: " + id);
            continue;
        }
        ShopGoods& goods = all.emplace_back();
        goods.look = {.itemID = fmt::format("dailyprop{}", i),
                      .category = DAILYDEALS,
                      .itemSprite = item->menuIcon,
                      .spriteColor = item->GetSpriteColor(),
                      .header = item->GetLocalizedName(),
                      .Rarity = item->rarity,
                      .rewards = {{1, 1, "SKIN", id}}};
        SetPrice(goods, deals.GetPropPrice(id, item->rarity).value_or(0), Currency::gems);
    }
}

void AddParts(std::vector<ShopGoods>& all) {
    const DailyDealManager& deals = *DailyDealManager::Instance();
    for (int i = 0; i < std::ssize(deals.DailyPartDeals()); ++i) {
        const auto& [name, count] = deals.DailyPartDeals()[i];
        const Ref<PartDef> part = name.empty() ? nullptr : deals.GetOfferIndexPart(i);
        if (!part) {
            Log::Error("Customization definition not found with ID: " + name);
            continue;
        }
        ShopGoods& goods = all.emplace_back();
        goods.look = {.itemID = fmt::format("dailypart{}", i),
                      .category = DAILYDEALS,
                      .subCategory = ShopController::SubCategory::SMALL,
                      .itemSprite = part->Icon,
                      .header = part->GetFriendlyName(),
                      .Rarity = part->Rarity,
                      .rewards = {{count, count, "PART", name}}};
        SetPrice(goods, deals.GetDailyPartPrice(i), Currency::coins);
    }
}

void AddPass(std::vector<ShopGoods>& all) {
    const ZestPassManager& passes = *ZestPassManager::Instance();
    const SharedZestPassSeason* pass = passes.CurrentZestPass();
    if (ZestPassManager::IsZestPassActive() || !passes.ZestPassEnabled() || !pass ||
        !Purchaser::IsValidProduct(std::string(Purchaser::ZestPassProductId)))
        return;
    ShopGoods& goods = all.emplace_back();
    goods.look = {.itemID = "zestpassitem",
                  .category = SPECIAL,
                  .itemSprite = passes.GetCurrentPromoSprite(),
                  .header = Texts::Of("ZEST_PASS_TITLE"),
                  .priceAmount = Texts::Of("BUTTON_ACTIVATE")};
    goods.scenery = {ZestPassManager::GetPopupBackgroundSprite(pass->PopupBackgroundSprite),
                     ZestPassManager::GetBackgroundExtraSprite(pass->PopupExtraSprite), passes.GetCurrentGlowColor()};
    goods.open = ZestPassManager::ShowZestPassPopup;
}

void AddLiveOffers(std::vector<ShopGoods>& all) {
    for (const auto& [id, offer] : OfferController::Instance()->GetPurchasableOffers(true)) {
        ShopGoods& goods = all.emplace_back();
        goods.look = {.itemID = offer.Name,
                      .category = SPECIAL,
                      .itemSprite = ShopController::GetRewardSprite(offer.Sprite),
                      .header = Texts::Of(offer.Header),
                      .priceAmount = Texts::Of("BUTTON_GET"),
                      .valueBubbleText = offer.Products.size() == 2 ? Texts::Of("SHOP_DUALOFFER") : "",
                      .bonusContent = Texts::Of(offer.Subtitle)};
        goods.open = [id, offer] { OfferController::Instance()->ShowOffer(id, offer); };
        goods.endTime = DailyDealManager::Instance()->GetOfferRotationTime();
    }
}

/// Of the bundles only those that are meant for this player now. Live offers are no items of their own.
bool IsOnOffer(ShopGoods& goods) {
    const OfferController& offers = *OfferController::Instance();
    const std::string& id = goods.look.itemID;
    if (id == offers.GetCurrentStarterBundleProductId()) {
        goods.open = [] { OfferController::Instance()->ShowStarterBundlePopup(); };
        return offers.CanBuyStarterBundle();
    }
    if (!id.contains("league") || Purchaser::IsProductPurchased(id))
        return false;
    const std::optional<OfferController::BundleData> lastChance = OfferController::GetLastChanceBundle();
    if (lastChance && lastChance->productId == id)
        goods.endTime = lastChance->bundleEndTime;
    return goods.endTime || id == OfferController::GetCorrectLeagueBundle();
}

std::optional<ShopController::ShopCategory> CategoryOf(const SharedShopItem& entry) {
    if (entry.Category == "coins")
        return COINS;
    if (entry.Category == "diamonds")
        return DIAMONDS;
    if (entry.Category == "chests")
        return CHESTS;
    if (entry.Category == "special")
        return SPECIAL;
    return std::nullopt;
}

void AddItem(std::vector<ShopGoods>& all, const SharedShopItem& entry, const SharedPurchasableItem& item) {
    const std::optional<ShopController::ShopCategory> category = CategoryOf(entry);
    if (!category || !IsForSale(item))
        return;
    ShopGoods& goods = all.emplace_back();
    goods.look = {.itemID = item.Name,
                  .category = *category,
                  .itemSprite = ShopController::GetRewardSprite(entry.Sprite),
                  .header = Texts::Of(entry.Header),
                  .bonusContent = ShopController::FormatProductBonusContent(entry)};
    SetPrice(goods, item.prices[0].amount, item.prices[0].currency);
    if (goods.IsStoreProduct())
        goods.look.priceAmount = Purchaser::GetLocalPrice(item.Name);
    if (!item.ValueBubbleText.empty())
        goods.look.valueBubbleText = Texts::Format(Texts::Of(item.ValueBubbleText), item.ValueBubbleNumber);
    for (const SharedPurchasableItemReward& reward : item.rewards)
        goods.look.rewards.push_back({reward.min, reward.max, reward.type, reward.typeInfo});
    if (category == SPECIAL && !IsOnOffer(goods))
        all.pop_back();
}

} // namespace

std::vector<ShopGoods> ShopCatalogue::Make() {
    std::vector<ShopGoods> all;
    AddProps(all);
    AddParts(all);
    AddPass(all);
    const SharedData& data = Shared::sharedData();
    for (const SharedShopItem& entry : data.ShopItems)
        if (const auto* item = FindBy(data.PurchasableItems, &SharedPurchasableItem::Name, entry.ItemID))
            AddItem(all, entry, *item);
    AddLiveOffers(all);
    return all;
}

bool ShopCatalogue::IsStillSold(const ShopGoods& goods) {
    if (!goods.IsDeal())
        return true;
    if (!DailyDealManager::Instance()->AreDealsCertain())
        return false;
    const std::vector<ShopGoods> now = Make();
    return std::ranges::any_of(now, [&](const ShopGoods& each) {
        return each.look.itemID == goods.look.itemID && each.look.priceValue == goods.look.priceValue &&
               each.look.rewards[0].typeInfo == goods.look.rewards[0].typeInfo;
    });
}
