#include "economy/shop/ShopItemController.h"

#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "core/widgets/AnimatedButton.h"
#include "economy/deals/DailyDealButton.h"
#include "economy/shop/ShopPurchase.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "services/ads/VideoChest.h"
#include "startup/assets/CommonAssetManager.h"

void ShopItemController::Describe(Description<ShopItemController>& d) {
    using Self = ShopItemController;
    d.Field("backgroundImage", &Self::backgroundImage, Mark::Required);
    d.Field("shopItemImage", &Self::shopItemImage, Mark::Required);
    d.Field("costCurrencyIcon", &Self::costCurrencyIcon, Mark::Required);
    d.Field("priceText", &Self::priceText, Mark::Required);
    d.Field("headerText", &Self::headerText);
    d.Field("rewardText", &Self::rewardText);
    d.Field("valueText", &Self::valueText);
    d.Field("adTokenCounter", &Self::adTokenCounter);
    d.Field("inactiveMaterial", &Self::inactiveMaterial);
    d.Field("videoSprite", &Self::videoSprite);
    d.Method("OnPress", &Self::OnPress);
}

void ShopItemController::Set(const ShopGoods& newGoods) {
    goods = newGoods;
    const ShopItemVisualDef& look = goods.look;
    shopItemImage->SetSprite(look.itemSprite);
    shopItemImage->SetColor(look.spriteColor);
    if (look.Rarity)
        backgroundImage->SetSprite(CommonAssetManager::Instance()->LookOf(*look.Rarity).BackgroundSprite);
    if (headerText)
        headerText->SetText(look.header);
    if (valueText) {
        valueText->SetText(look.valueBubbleText);
        valueText->object->Parent()->SetActive(!look.valueBubbleText.empty());
    }
    shopItemImage->SetMaterial(nullptr);
    if (adTokenCounter)
        adTokenCounter->object->Parent()->SetActive(goods.IsVideoChest());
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
    const bool isFree = offer == AfterAd || offer == WithoutAd;
    adTokenCounter->SetText(fmt::format("{}/{}", tokens->Amount, tokens->MaxAmount));
    priceText->SetText(isFree             ? Texts::Of("BUTTON_FREE")
                       : offer == Loading ? Texts::Of("BUTTON_AD_LOADING")
                                          : VideoChest::TimeToNextToken(chest));
    costCurrencyIcon->SetSprite(videoSprite);
    costCurrencyIcon->object->SetActive(offer == AfterAd);
    shopItemImage->SetMaterial(isFree ? nullptr : inactiveMaterial);
    Get<AnimatedButton>()->SetInteractable(isFree);
}

void ShopItemController::ShowPrice() const {
    const std::string& price = goods.look.priceAmount;
    RichTextExtensions::SetCurrencyText(*priceText, price.empty() ? Texts::Of("BUTTON_FREE") : price);
    costCurrencyIcon->SetSprite(goods.look.costSprite);
    costCurrencyIcon->object->SetActive(!price.empty() && goods.look.costSprite);
}

void ShopItemController::ShowReward() const {
    if (!rewardText || goods.look.rewards.empty() || goods.look.rewards[0].type != "CURRENCY")
        return;
    rewardText->SetText(RichTextExtensions::GetCurrencyString(goods.look.rewards[0].min));
}
