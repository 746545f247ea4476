/*
 * Decides whether a chest comes with the contents of one more for a watched advertisement. The
 * player, the career, the chest's name, its way of sale and the advertisement service must all
 * agree before chance is asked.
 */
#include "economy/opening/VideoGift.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/base/Random.h"
#include "progression/career/FtueCupController.h"
#include "progression/pass/ZestPassManager.h"
#include "services/ads/AdManager.h"

#include <algorithm>

namespace {

/// Who has paid for a chest is shown no advertisement with it.
bool IsPaidFor(const std::string& chestName) {
    const auto isSold = [&](const SharedPurchasableItem& item) {
        return std::ranges::count(item.rewards, chestName, &SharedPurchasableItemReward::typeInfo) > 0;
    };
    const SharedZestPassSeason* pass = ZestPassManager::Instance()->CurrentZestPass();
    // Without a current pass only the store's items count.
    return std::ranges::any_of(Shared::sharedData().PurchasableItems, isSold) ||
           (pass && std::ranges::count(pass->Rewards, chestName, &SharedZestPassReward::PremiumRewardChest) > 0);
}

} // namespace

bool VideoGift::IsDrawn(const std::string& chestName, int chancePercentage) {
    // The draw stands last, so a random number is used up only when all else holds. With a chance
    // of 30 the roll must exceed 70.
    return User::Me()->CanOpenVideoChest(Shared::sharedData().Settings.VideoRewardChest) &&
           FtueCupController::Instance()->IsFtueCupFinished() &&
           !chestName.contains(FtueCupController::baseChestName) && !IsPaidFor(chestName) &&
           AdManager::CanEarnReward() && Random::looks.Int(1, 101) > 100 - chancePercentage;
}
