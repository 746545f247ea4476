#include "progression/pass/ZestPassTokenAnimation.h"

#include "backend/player/User.h"
#include "core/widgets/FlyIn.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "matchmaking/hub/MultiplayerMenuController.h"
#include "progression/pass/TokenAnimationTarget.h"
#include "progression/pass/ZestPassManager.h"
#include "social/profile/ProfileItem.h"
#include "ui/popups/PopupManager.h"

void ZestPassTokenAnimation::Describe(Description<ZestPassTokenAnimation>& d) {
    d.Field("tokenTemplate", &ZestPassTokenAnimation::tokenTemplate, Mark::Required);
    d.Field("tokenEffectParent", &ZestPassTokenAnimation::tokenEffectParent, Mark::Required);
    d.Field("endTarget", &ZestPassTokenAnimation::endTarget, Mark::Required);
    d.Field("animationTarget", &ZestPassTokenAnimation::animationTarget, Mark::Required);
    d.Field("freeTokenCounter", &ZestPassTokenAnimation::freeTokenCounter);
    d.Field("tokenAnimationDelay", &ZestPassTokenAnimation::tokenAnimationDelay);
    d.Field("followsTrophies", &ZestPassTokenAnimation::followsTrophies);
}

void ZestPassTokenAnimation::OnStart() {
    if (followsTrophies)
        MultiplayerMenuController::OnTrophyAnimationFinished.Add(this, &ZestPassTokenAnimation::StartTokenAnimation);
}

/// Some may have been won on other screens, or by a chest that has just been opened.
void ZestPassTokenAnimation::OnEnable() {
    if (followsTrophies)
        Start(StartLater());
}

void ZestPassTokenAnimation::StartTokenAnimation(bool delayed) {
    if (!IsActiveAndEnabled())
        return;
    if (delayed)
        Start(StartLater());
    else
        FlyTokens(transform->Position());
}

Routine ZestPassTokenAnimation::StartLater() {
    co_await Seconds(tokenAnimationDelay);
    // A quest's chest leads back to the popup that it was claimed in.
    co_await Until([] { return !PopupManager::Instance()->IsPopupActive() && !ProfileItem::AreTrophiesFlying(); });
    FlyTokens(transform->Position());
}

void ZestPassTokenAnimation::FlyTokens(Vec3 from) {
    constexpr int mostTokens = 12;
    // On a screen that has been left they would land unseen. Home shows them.
    if (!IsActiveAndEnabled() || !ZestPassManager::Instance()->ZestPassEnabled())
        return;
    const int tokensBefore = User::CachedEarnedZestPassTokens, freeBefore = User::CachedZestPassFreeTokens;
    const int tokens = ZestPassManager::Instance()->GetTokenAmount();
    User::Me()->CacheEarnedZestPassToken();
    User::Me()->CacheZestPassFreeTokens();
    const int gain = tokensBefore < 0 ? 0 : tokens - tokensBefore;
    const int spent = freeBefore - User::CachedZestPassFreeTokens;
    const int count = std::min(gain, mostTokens);
    if (count <= 0)
        return;

    const auto onArrival = [=, self = Ref(this), landed = std::make_shared<int>(0)] {
        ++*landed;
        if (!self || !self->animationTarget)
            return;
        self->animationTarget->UpdateTokens(tokensBefore + gain * *landed / count);
        if (self->freeTokenCounter)
            self->freeTokenCounter->UpdateTokens(freeBefore - spent * *landed / count);
        if (self->endTarget->ActiveInHierarchy())
            Pulse(self->endTarget);
    };
    animationTarget->UpdateTokens(tokensBefore);
    FlyIn{.icon = tokenTemplate,
          .parent = tokenEffectParent,
          .from = from,
          .target = endTarget->transform,
          .count = count,
          .onArrival = onArrival}
        .Play();
}
