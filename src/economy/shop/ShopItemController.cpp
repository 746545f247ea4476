#include "economy/shop/ShopItemController.h"

#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "core/widgets/AnimatedButton.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/deals/DailyDealButton.h"
#include "economy/offers/BundleHelper.h"
#include "economy/shop/ShopPurchase.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "services/ads/VideoChest.h"
#include "startup/assets/CommonAssetManager.h"
#include "ui/decoration/CountdownTimer.h"

namespace {

/// With the row or the bubble that it is in. The text may be missing.
void ShowIfAny(const Ref<Text>& text, const std::string& words) {
    if (!text)
        return;
    text->SetText(words);
    text->object->Parent()->SetActive(!words.empty());
}

/// Of a currency that the chest is sure to hold.
std::string AmountIn(const SharedChestType* chest, std::string_view currency) {
    if (chest)
        for (const std::vector<SharedChestDrop>& group : chest->Drops)
            if (!group.empty() && group[0].typeInfo == currency && group[0].max > 0)
                return RichTextExtensions::GetCurrencyString(group[0].min);
    return {};
}

} // namespace

void ShopItemController::Describe(Description<ShopItemController>& d) {
    using Self = ShopItemController;
    d.Field("backgroundImage", &Self::backgroundImage, Mark::Required);
    d.Field("shopItemImage", &Self::shopItemImage, Mark::Required);
    d.Field("costCurrencyIcon", &Self::costCurrencyIcon, Mark::Required);
    d.Field("priceText", &Self::priceText, Mark::Required);
    d.Field("priceBackground", &Self::priceBackground, Mark::Required);
    d.Field("normalPriceSprite", &Self::normalPriceSprite, Mark::Required);
    d.Field("freePriceSprite", &Self::freePriceSprite, Mark::Required);
    d.Field("headerText", &Self::headerText);
    d.Field("rewardText", &Self::rewardText);
    d.Field("secondaryRewardText", &Self::secondaryRewardText);
    d.Field("valueText", &Self::valueText);
    d.Field("bonusContent", &Self::bonusContent);
    d.Field("timerField", &Self::timerField);
    d.Field("adTokenCounter", &Self::adTokenCounter);
    d.Field("inactiveMaterial", &Self::inactiveMaterial);
    d.Field("videoSprite", &Self::videoSprite);
    d.Field("noVideoSprite", &Self::noVideoSprite);
    d.Field("scenery", &Self::scenery);
    d.Field("sky", &Self::sky);
    d.Field("foreground", &Self::foreground);
    d.Field("glow", &Self::glow);
    d.Method("OnPress", &Self::OnPress);
    d.Method("OnTimeUp", &Self::OnTimeUp);
}

void ShopItemController::Set(const ShopGoods& newGoods) {
    goods = newGoods;
    const ShopItemVisualDef& look = goods.look;
    shopItemImage->SetSprite(look.itemSprite);
    shopItemImage->SetColor(look.spriteColor);
    if (look.Rarity)
        backgroundImage->SetSprite(CommonAssetManager::Instance()->LookOf(*look.Rarity).BackgroundSprite);
    if (headerText) {
        headerText->SetText(look.header);
        BundleHelper::ColorTitle(*headerText, look.itemID);
    }
    ShowIfAny(valueText, look.valueBubbleText);
    ShowIfAny(bonusContent, look.bonusContent);
    if (timerField) {
        timerField->object->Parent()->SetActive(goods.endTime.has_value());
        timerField->SetTargetTime(goods.endTime.value_or(DateTime()));
    }
    shopItemImage->SetMaterial(nullptr);
    if (adTokenCounter)
        adTokenCounter->object->Parent()->SetActive(goods.IsVideoChest());
    ShowScenery();
    ShowPrice();
    ShowReward();
    if (const Ref<DailyDealButton> deal = Get<DailyDealButton>()) {
        using enum DailyDealButton::DailyType;
        const ShopReward& reward = look.rewards.at(0);
        deal->SetRewardInfo(reward.type == "PART" ? PART : SKIN, reward.typeInfo, look.itemID.back() - '0');
    }
    Get<AnimatedButton>()->LoadColorStates();
}

void ShopItemController::RefreshStatus() const {
    if (const Ref<DailyDealButton> deal = Get<DailyDealButton>())
        deal->RefreshStatus();
}

void ShopItemController::OnPress() {
    ShopPurchase::Press(goods);
}

void ShopItemController::FlyIntoCounter() {
    const std::vector<ShopReward>& rewards = goods.look.rewards;
    const Ref<CurrencyHelper> counter =
        rewards.empty() ? nullptr : CurrencyAnimationController::Instance()->CounterOf(rewards[0].typeInfo);
    if (!counter)
        return;
    counter->SetNewCurrencies(counter->Balance());
    counter->InitializeAnimation();
    counter->AddToChestItemHelperList(this);
    counter->ExecuteAnimation();
}

void ShopItemController::OnLateFrame() {
    if (goods.IsVideoChest())
        ShowTokens();
}

void ShopItemController::ShowTokens() const {
    using enum VideoChest::Offer;
    const std::string& chest = goods.look.itemID;
    const BackendBalance* tokens = VideoChest::TokensFor(chest);
    if (!tokens)
        return;
    const VideoChest::Offer offer = VideoChest::CurrentOffer(chest);
    const bool isFull = tokens->Amount >= tokens->MaxAmount;
    const bool isToBeHad = offer == AfterAd || offer == WithoutAd;
    adTokenCounter->SetText(fmt::format("{}/{}", tokens->Amount, tokens->MaxAmount));
    SetPrice(isToBeHad          ? Texts::Of("BUTTON_FREE")
             : offer == Loading ? Texts::Of("BUTTON_AD_LOADING")
                                : VideoChest::CountDown(chest),
             isFull);
    costCurrencyIcon->SetSprite(offer == AfterAd ? videoSprite : noVideoSprite);
    costCurrencyIcon->object->SetActive(isToBeHad && !isFull);
    shopItemImage->SetMaterial(isToBeHad ? nullptr : inactiveMaterial);
    Get<AnimatedButton>()->SetInteractable(isToBeHad);
}

void ShopItemController::ShowScenery() const {
    if (!scenery)
        return;
    scenery->SetActive(goods.scenery.has_value());
    if (!goods.scenery)
        return;
    sky->SetSprite(goods.scenery->sky);
    foreground->SetSprite(goods.scenery->foreground);
    glow->SetColor(goods.scenery->glow);
}

void ShopItemController::SetPrice(const std::string& price, bool isFree) const {
    RichTextExtensions::SetCurrencyText(*priceText, price);
    priceBackground->SetSprite(isFree ? freePriceSprite : normalPriceSprite);
}

void ShopItemController::ShowPrice() const {
    const std::string& price = goods.look.priceAmount;
    SetPrice(price.empty() ? Texts::Of("BUTTON_FREE") : price, price.empty());
    costCurrencyIcon->SetSprite(goods.look.costSprite);
    costCurrencyIcon->object->SetActive(!price.empty() && goods.look.costSprite);
}

void ShopItemController::ShowReward() const {
    if (!rewardText)
        return;
    const ShopReward reward = goods.look.rewards.empty() ? ShopReward() : goods.look.rewards[0];
    if (reward.type == "CURRENCY")
        return rewardText->SetText(RichTextExtensions::GetCurrencyString(reward.min));
    const SharedChestType* chest = Shared::GetChestDef(reward.typeInfo);
    ShowIfAny(rewardText, AmountIn(chest, Currency::gems));
    ShowIfAny(secondaryRewardText, AmountIn(chest, Currency::coins));
}
