#include "progression/pass/ZestChallengeHelper.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "economy/claims/EconomyCall.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/pass/ZestPassMenuController.h"
#include "progression/pass/ZestPassTokenAnimation.h"
#include "progression/quests/QuestUtility.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

void TellWhenTokensCome() {
    const DateTime next = ZestPassManager::GetTokenRefreshTime().value_or(Time::UtcNow());
    const auto seconds = static_cast<float>((next - Time::UtcNow()).TotalSeconds());
    // Those that are due lie with the server until it is asked.
    if (seconds <= 0)
        Backend::Instance()->RefreshUser();
    ToolTipManager::Instance()->OpenToolTip(
        Texts::Format(Texts::Of("TOOLTIP_NO_FREE_TOKENS"),
                      Trim(NetUtils::HumanTimeVerbose(std::max(seconds, 60.0f), true, false, false, false))));
}

} // namespace

void ZestChallengeHelper::Describe(Description<ZestChallengeHelper>& d) {
    d.Base<ChallengeHelper>();
    d.Field("zestPassExclusiveArea", &ZestChallengeHelper::zestPassExclusiveArea, Mark::Required);
    d.Field("icon", &ZestChallengeHelper::icon, Mark::Required);
    d.Field("tokenAnimationTarget", &ZestChallengeHelper::tokenAnimationTarget, Mark::Required);
}

void ZestChallengeHelper::Initialize(const QuestData::QuestSlot& slot, int index) {
    ChallengeHelper::Initialize(slot, index);
    if (const Ref<QuestDef> quest = slot.QuestDef())
        tokens = quest->RewardTokenAmount();
    icon->SetSprite(QuestUtility::GetQuestIcon(slot));
    zestPassExclusiveArea->SetActive(slot.ZestPassExclusive && !ZestPassManager::IsZestPassActive());
    if (slot.Claimed)
        object->SetActive(false);
}

void ZestChallengeHelper::Claim() {
    const int earnable = ZestPassManager::EarnableTokens(tokens);
    if (earnable == 0)
        return TellWhenTokensCome();
    if (earnable == tokens)
        return SendClaim();
    const auto onAnswer = [self = Ref(this)](bool isSure) {
        if (isSure && self)
            self->SendClaim();
    };
    PopupManager::Instance()->ConfirmationPopup(Texts::Format(Texts::Of("PASS_CLAIM_PART"), earnable, tokens),
                                                Texts::Of("PASS_CLAIM_PART_TITLE"), onAnswer);
}

void ZestChallengeHelper::SendClaim() {
    if (std::exchange(claiming, true))
        return;
    PopupManager::Instance()->WaitingPopup(Texts::Of("WAITINGPOPUP_SERVER_BUSY"),
                                           Texts::Of("LOADINGSCREEN_INDICATOR_LOADING"));
    User::Me()->CacheEarnedZestPassToken();
    User::Me()->CacheZestPassFreeTokens();
    const auto send = [slot = slotIndex](HttpCallback reply) {
        Backend::Instance()->ClaimZestPassQuest(slot, std::move(reply));
    };
    EconomyCall::Send(send, [self = Ref(this)](bool succeeded) {
        PopupManager::Instance()->EndWaiting();
        if (!succeeded)
            EconomyCall::ShowError("ERRORPOPUP_CONTENT_LEAGUE_REWARD_FAILED");
        if (!self)
            return;
        self->claiming = false;
        // By now the row may be hidden, or show another challenge.
        if (const Ref<ZestPassTokenAnimation> flight = self->InParents<ZestPassTokenAnimation>())
            flight->FlyTokens(self->tokenAnimationTarget->transform->Position());
        const Ref<ZestPassMenuController> pass = self->InParents<ZestPassMenuController>();
        if (succeeded && pass && pass->IsActiveAndEnabled())
            pass->InChildren<ZestPassTabGroup>()->GoToNewRewards();
    });
}
