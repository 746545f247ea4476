/*
 * Fills one line of a bundle's card with an icon and an amount. Both targets are marked as
 * required, so the setter uses them without a check for null.
 */
#include "economy/offers/BundleReward.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"

void BundleReward::Describe(Description<BundleReward>& d) {
    d.Field("rewardIcon", &BundleReward::rewardIcon, Mark::Required);
    d.Field("rewardText", &BundleReward::rewardText, Mark::Required);
}

void BundleReward::SetRewardIconAndText(const Ref<Sprite>& rewardSprite, const std::string& rewardAmount) {
    if (rewardSprite)
        rewardIcon->SetSprite(rewardSprite);
    rewardText->SetText(rewardAmount);
}
