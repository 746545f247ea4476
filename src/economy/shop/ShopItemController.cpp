#include "economy/shop/ShopItemController.h"

#include "backend/data/Shared.h"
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
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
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
    const BackendBalance* tokens = User::Me()->GetBalanceDef(Shared::GetChestDef(goods.look.itemID)->VideoCurrency);
    if (!tokens)
        return;
    adTokenCounter->SetText(fmt::format("{}/{}", tokens->Amount, tokens->MaxAmount));
    const bool isFree = tokens->Amount >= tokens->MaxAmount;
    const int hoursAfterNext = (tokens->MaxAmount - tokens->Amount - 1) * tokens->HoursPerUnit;
    const double seconds = (tokens->GetNextTime() - Time::UtcNow()).TotalSeconds() + hoursAfterNext * 3600.0;
    priceText->SetText(isFree ? Texts::Of("BUTTON_FREE") : NetUtils::HumanTime(float(seconds), false, true));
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
