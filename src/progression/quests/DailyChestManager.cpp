#include "progression/quests/DailyChestManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "economy/chests/ChestManager.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/scene/SceneObject.h"
#include "progression/quests/QuestClaim.h"
#include "ui/decoration/CountdownTimer.h"

void DailyChestVisualHelper::Describe(Description<DailyChestVisualHelper>& d) {
    d.Field("claimableRoot", &DailyChestVisualHelper::claimableRoot, Mark::Required);
    d.Field("claimedRoot", &DailyChestVisualHelper::claimedRoot, Mark::Required);
    d.Field("waitingRoot", &DailyChestVisualHelper::waitingRoot, Mark::Required);
    d.Field("unavailableRoot", &DailyChestVisualHelper::unavailableRoot, Mark::Required);
    d.Field("chestIcon", &DailyChestVisualHelper::chestIcon, Mark::Required);
    d.Field("timerText", &DailyChestVisualHelper::timerText, Mark::Required);
}

void DailyChestVisualHelper::Show(int slot) {
    using enum DailyChestSlotState;
    const DailyChestSlotState state = DailyChestController::GetChestSlotState(slot);
    claimableRoot->SetActive(state == CLAIMABLE);
    claimedRoot->SetActive(state == CLAIMED);
    waitingRoot->SetActive(state == WAITING);
    unavailableRoot->SetActive(state == UNAVAILABLE);
    chestIcon->SetSprite(ChestManager::Instance()->GetChestSprite(Shared::sharedData().Quests.Reward.typeInfo));
    if (const std::optional<DateTime> date = DailyChestController::GetDailyQuestTargetDateTime(slot))
        timerText->SetTargetTime(*date);
}

void DailyChestManager::Describe(Description<DailyChestManager>& d) {
    d.Field("dailyChestVisualHelpers", &DailyChestManager::dailyChestVisualHelpers, Mark::Required);
    d.Method("OnSlotButtonPressed", &DailyChestManager::OnSlotButtonPressed);
}

Routine DailyChestManager::KeepFresh() {
    while (true) {
        for (int slot = 0; slot < std::ssize(dailyChestVisualHelpers); ++slot)
            dailyChestVisualHelpers[slot]->Show(slot);
        co_await RealSeconds(1);
    }
}

void DailyChestManager::OnSlotButtonPressed(int slot) {
    if (DailyChestController::GetChestSlotState(slot) != DailyChestSlotState::CLAIMABLE)
        return;
    QuestClaim::Start({.owner = this,
                       .chestName = Shared::sharedData().Quests.Reward.typeInfo,
                       .send = [](HttpCallback reply) { Backend::Instance()->ClaimMainQuest(std::move(reply)); }});
}
