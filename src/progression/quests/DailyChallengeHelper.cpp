#include "progression/quests/DailyChallengeHelper.h"

#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/chests/ChestManager.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/quests/QuestClaim.h"
#include "progression/quests/QuestUtility.h"
#include "services/ads/AdButton.h"
#include "ui/decoration/CountdownTimer.h"

void DailyChallengeHelper::Describe(Description<DailyChallengeHelper>& d) {
    d.Base<ChallengeHelper>();
    d.Field("rewardRoot", &DailyChallengeHelper::rewardRoot, Mark::Required);
    d.Field("rewardImage", &DailyChallengeHelper::rewardImage, Mark::Required);
    d.Field("tokensRoot", &DailyChallengeHelper::tokensRoot, Mark::Required);
    d.Field("waitingRoot", &DailyChallengeHelper::waitingRoot, Mark::Required);
    d.Field("progressRoot", &DailyChallengeHelper::progressRoot, Mark::Required);
    d.Field("timerText", &DailyChallengeHelper::timerText, Mark::Required);
    d.Field("icon", &DailyChallengeHelper::icon, Mark::Required);
    d.Field("skipTimerButton", &DailyChallengeHelper::skipTimerButton, Mark::Required);
    d.Field("rerollButton", &DailyChallengeHelper::rerollButton, Mark::Required);
}

void DailyChallengeHelper::Initialize(const QuestData::QuestSlot& slot, int index) {
    ChallengeHelper::Initialize(slot, index);
    icon->SetSprite(QuestUtility::GetQuestIcon(slot));
    ShowReward(slot);
    waitingRoot->SetActive(slot.Claimed);
    progressRoot->SetActive(!slot.IsComplete());
    skipTimerButton->object->SetActive(slot.Claimed);
    rerollButton->object->SetActive(!slot.IsComplete());
    SetUp(*skipTimerButton, "questTimerSkipToken", &Backend::SkipQuestTimer);
    SetUp(*rerollButton, "questRerollToken", &Backend::RerollQuest);
    if (!slot.Claimed)
        return waiting.Stop();
    descriptionText->SetText(Texts::Of("QUESTS_NEXT_SOON"));
    nextQuestTime = slot.ClaimTime.AddSeconds(Shared::sharedData().Quests.DailyWaitTimeSeconds);
    timerText->SetTargetTime(nextQuestTime);
    if (!waiting.Running() && IsActiveAndEnabled())
        waiting = Start(AwaitNextQuest());
}

void DailyChallengeHelper::ShowReward(const QuestData::QuestSlot& slot) {
    rewardRoot->SetActive(!slot.Claimed);
    rewardImage->SetSprite(ChestManager::Instance()->GetChestSprite(Shared::sharedData().Quests.Reward.typeInfo));
    const Ref<QuestDef> quest = slot.QuestDef();
    const int promised = quest ? quest->RewardTokenAmount() : 0;
    // By the time that a quest is finished, there may be more to earn.
    const int tokens = slot.IsComplete() ? ZestPassManager::EarnableTokens(promised) : promised;
    tokensRoot->SetActive(tokens > 0);
    zestPassTokenRewardAmountText->SetText(std::to_string(tokens));
}

/// The new quest comes with a new record, and that fills the rows anew.
Routine DailyChallengeHelper::AwaitNextQuest() {
    constexpr float secondsBetweenRequests = 5;
    while (true) {
        co_await RealSeconds(1);
        if (Time::UtcNow() < nextQuestTime || !OnlineChecker::IsBackendAvailable())
            continue;
        Backend::Instance()->RefreshQuests({});
        co_await RealSeconds(secondsBetweenRequests);
    }
}

/// Either way a new record comes, and with it the row is set up anew.
void DailyChallengeHelper::SetUp(AdButton& adButton, std::string_view token, void (Backend::*call)(int, HttpCallback)) {
    adButton.ToggleAvailable(User::Me()->GetBalance(token) > 0);
    adButton.SetAdWatchedAction([self = Ref(this), button = Ref(&adButton), call] {
        button->ToggleAvailable(false);
        const auto send = [index = self->slotIndex, call](HttpCallback reply) {
            ((*Backend::Instance()).*call)(index, std::move(reply));
        };
        EconomyCall::Send(send, [](bool succeeded) {
            if (!succeeded)
                EconomyCall::ShowError("ERRORPOPUP_CONTENT_VIDEO_ERROR");
        });
    });
}

void DailyChallengeHelper::Claim() {
    QuestClaim::Start({.owner = this,
                       .chestName = Shared::sharedData().Quests.Reward.typeInfo,
                       .send = [index = slotIndex](HttpCallback reply) {
                           Backend::Instance()->ClaimQuest(index, std::move(reply));
                       }});
}
