#include "progression/pass/ZestPassRewardHelper.h"

#include "backend/data/Shared.h"
#include "core/RichTextExtensions.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "progression/pass/ZestPassReward.h"

void ZestPassRewardHelper::Describe(Description<ZestPassRewardHelper>& d) {
    d.Field("rootObject", &ZestPassRewardHelper::rootObject, Mark::Required);
    d.Field("positionText", &ZestPassRewardHelper::positionText, Mark::Required);
    d.Field("tokenText", &ZestPassRewardHelper::tokenText, Mark::Required);
    d.Field("fillImage", &ZestPassRewardHelper::fillImage, Mark::Required);
    d.Field("reachedMark", &ZestPassRewardHelper::reachedMark, Mark::Required);
    d.Field("freeReward", &ZestPassRewardHelper::freeReward, Mark::Required);
    d.Field("premiumReward", &ZestPassRewardHelper::premiumReward, Mark::Required);
}

void ZestPassRewardHelper::Initialize(int tier, int tokenAmount, const SharedZestPassReward& reward, int tokens) {
    const bool isReached = tokens >= reward.TokensRequired;
    positionText->SetText(std::to_string(tier + 1));
    RichTextExtensions::SetCurrencyText(*tokenText, tokenAmount);
    tokenText->object->SetActive(!isReached);
    reachedMark->SetActive(isReached);
    freeReward->Initialize(tier, reward.FreeRewardChest, isReached);
    premiumReward->Initialize(tier, reward.PremiumRewardChest, isReached);
}

bool ZestPassRewardHelper::CanClaim() const {
    return freeReward->CanClaim() || premiumReward->CanClaim();
}

void ZestPassRewardHelper::SetFill(float share) {
    fillImage->SetFill(share);
}

void ZestPassRewardHelper::SetInSight(bool inSight) {
    rootObject->SetActive(inSight);
}
