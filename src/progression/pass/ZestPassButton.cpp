#include "progression/pass/ZestPassButton.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "progression/pass/ZestPassManager.h"

void ZestPassButton::Describe(Description<ZestPassButton>& d) {
    d.Base<TokenAnimationTarget>();
    d.Field("claimBackground", &ZestPassButton::claimBackground, Mark::Required);
}

/// It listens while it is hidden, too: a pass may begin or end under the player's eyes.
void ZestPassButton::OnCreate() {
    ZestPassManager::RewardStatusRefreshed.Add(this, &ZestPassButton::InitializeTokens);
    Backend::OnBackendUpdate.Add(this, &ZestPassButton::InitializeTokens);
}

/// Tokens that are still to fly in don't show yet.
void ZestPassButton::InitializeTokens() {
    const bool isThere = ZestPassManager::Instance()->ZestPassEnabled();
    object->SetActive(isThere);
    if (!isThere)
        return;
    const int tokens = ZestPassManager::Instance()->GetTokenAmount();
    // A new season has taken them back.
    if (User::CachedEarnedZestPassTokens < 0 || User::CachedEarnedZestPassTokens > tokens)
        User::Me()->CacheEarnedZestPassToken();
    UpdateTokens(User::CachedEarnedZestPassTokens);
}

void ZestPassButton::UpdateTokens(int tokens) {
    TokenAnimationTarget::UpdateTokens(tokens);
    claimBackground->SetActive(ZestPassManager::Instance()->HasClaimableRewards(tokens) ||
                               ZestPassManager::HasClaimableChallenges());
}
