#include "economy/opening/ChestOpenMenuController.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "ui/menu/MenuStateController.h"

void ChestOpenMenuController::PrepareChest(const std::string& chestName) {
    currentChestName = chestName;
    waitingRewards.reset();
    MenuStateController::OpenMenu(menuState);
}

void ChestOpenMenuController::PreparePurchasableChest(const std::string& purchasableItemID) {
    const std::vector<SharedPurchasableItem>& items = Shared::sharedData().PurchasableItems;
    const auto named = std::ranges::find(items, purchasableItemID, &SharedPurchasableItem::Name);
    PrepareChest((named == items.end() ? items.at(0) : *named).rewards.at(0).typeInfo);
}

void ChestOpenMenuController::OnOpenChest(int) {
    waitingRewards = User::Me()->Rewards;
    OnChestCollected.Raise(currentChestName);
}
