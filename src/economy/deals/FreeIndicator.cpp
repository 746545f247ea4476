#include "economy/deals/FreeIndicator.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/shop/SponsorChestButton.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "progression/career/FtueCupController.h"
#include "ui/menu/MenuStateController.h"

void FreeIndicator::Describe(Description<FreeIndicator>& d) {
    d.Field("indicatorRoot", &FreeIndicator::indicatorRoot, Mark::Required);
    d.Field("saleText", &FreeIndicator::saleText, Mark::Required);
}

std::optional<ShopController::ShopCategory> FreeIndicator::FindFreeShopItem() {
    using enum ShopController::ShopCategory;
    if (DailyDealManager::Instance()->HasFreePart())
        return DAILYDEALS;
    if (SponsorChestButton::GetStatus() == SponsorChestButton::Status::Claimable)
        return CHESTS;
    return std::nullopt;
}

bool FreeIndicator::CheckForFreeShopItems() {
    const BackendBalance* videos = User::Me()->GetBalanceDef("shopVideoChestToken");
    return FindFreeShopItem() || (videos && videos->Amount >= videos->MaxAmount);
}

void FreeIndicator::OnEnable() {
    MenuStateController::OnMenuStateChanged.Add(this, &FreeIndicator::OnMenuStateChanged);
    Backend::OnBackendUpdate.Add(this, &FreeIndicator::Refresh);
    DailyDealManager::OnDealsChanged.Add(this, &FreeIndicator::Refresh);
    Refresh();
}

void FreeIndicator::OnDisable() {
    MenuStateController::OnMenuStateChanged.Remove(this, &FreeIndicator::OnMenuStateChanged);
    Backend::OnBackendUpdate.Remove(this, &FreeIndicator::Refresh);
    DailyDealManager::OnDealsChanged.Remove(this, &FreeIndicator::Refresh);
}

void FreeIndicator::Refresh() {
    const bool isOpen = FtueCupController::Instance()->IsFtueCupFinished();
    const bool isAnythingFree = isOpen && CheckForFreeShopItems();
    indicatorRoot->SetActive(isAnythingFree);
    saleText->SetActive(isOpen && !isAnythingFree && DailyDealManager::IsSundaySale());
}
