/*
 * Keeps a badge up to date that tells how much can be claimed, as a number or as an exclamation
 * mark. KeepFresh starts on enabling and counts anew every second, so the badge needs no event to
 * follow a change.
 */
#include "progression/quests/QuestUIIndicator.h"

#include "backend/client/Backend.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "progression/quests/DailyChestController.h"
#include "progression/quests/QuestManager.h"
#include "ui/tutorial/MenuTutorialController.h"

void QuestUIIndicator::Describe(Description<QuestUIIndicator>& d) {
    d.Field("displayRoot", &QuestUIIndicator::displayRoot, Mark::Required);
    d.Field("questsText", &QuestUIIndicator::questsText, Mark::Required);
    d.Field("showExclamationMarkInsteadOfNumber", &QuestUIIndicator::showExclamationMarkInsteadOfNumber);
}

int QuestUIIndicator::GetClaimableCount() {
    // Until then the quests are locked.
    if (!Backend::HasLoggedIn() || MenuTutorialController::FtueGatesActive())
        return 0;
    // The chests add 1 at most, however many are ready: two quests and three chests give 3.
    return int{DailyChestController::IsAnyChestSlotClaimable()} + QuestManager::GetUnclaimedQuestsCount();
}

Routine QuestUIIndicator::KeepFresh() {
    while (true) {
        const int count = GetClaimableCount();
        displayRoot->SetActive(count > 0);
        questsText->SetText(showExclamationMarkInsteadOfNumber ? "!" : std::to_string(count));
        co_await Seconds(1);
    }
}
