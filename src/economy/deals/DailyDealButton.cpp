#include "economy/deals/DailyDealButton.h"

#include "backend/player/User.h"
#include "core/widgets/FloatAnimation.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/purchase/KartPartCounter.h"
#include "engine/describe/Description.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/Text.h"

#include <algorithm>

void DailyDealButton::Describe(Description<DailyDealButton>& d) {
    d.Field("ownedElements", &DailyDealButton::ownedElements, Mark::Required);
    d.Field("notOwnedElements", &DailyDealButton::notOwnedElements, Mark::Required);
    d.Field("halfPriceRoot", &DailyDealButton::halfPriceRoot, Mark::Required);
    d.Field("partGainField", &DailyDealButton::partGainField);
    d.Field("partCounter", &DailyDealButton::partCounter);
    d.Field("freeItemBackground", &DailyDealButton::freeItemBackground);
    d.Field("freeItemFloats", &DailyDealButton::freeItemFloats);
}

void DailyDealButton::SetRewardInfo(DailyType type, const std::string& id, int index) {
    dealType = type;
    rewardId = id;
    rewardIndex = index;
    if (partCounter)
        partCounter->SetPart(id);
    RefreshStatus();
}

void DailyDealButton::RefreshStatus() {
    const bool canPurchase = CanPurchase();
    TogglePurchasable(canPurchase);
    // A part that was never found has nothing to count yet.
    if (partCounter)
        partCounter->Refresh(canPurchase && User::Me()->GetPart(rewardId));
    if (partGainField)
        partGainField->SetText(fmt::format("+{}", DailyDealManager::Instance()->GetPartGainAmount(rewardIndex)));
}

bool DailyDealButton::CanPurchase() const {
    if (dealType == DailyType::PART)
        return !DailyDealManager::Instance()->HasPurchasedPartIndex(rewardIndex);
    return std::ranges::count(User::Me()->CharacterPieces, rewardId) == 0;
}

void DailyDealButton::TogglePurchasable(bool canPurchase) const {
    const DailyDealManager& deals = *DailyDealManager::Instance();
    const int halfPriced = dealType == DailyType::PART ? deals.DiscountPartIndex() : deals.DiscountPropIndex();
    ownedElements->SetActive(!canPurchase);
    notOwnedElements->SetActive(canPurchase);
    halfPriceRoot->SetActive(canPurchase && rewardIndex == halfPriced);
    Get<Button>()->SetInteractable(canPurchase);
    if (dealType == DailyType::PART) {
        const bool isFree = canPurchase && rewardIndex == 0;
        freeItemBackground->SetActive(isFree);
        freeItemFloats->SetEnabled(isFree);
    }
}
