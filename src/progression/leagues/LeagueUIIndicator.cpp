#include "progression/leagues/LeagueUIIndicator.h"

#include "backend/client/Backend.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "progression/quests/QuestUIIndicator.h"

namespace {

bool AnySlotChest(bool (*test)(const BackendChest&)) {
    constexpr int slotCount = 4;
    for (int slot = 0; slot < slotCount; ++slot)
        if (const std::optional<BackendChest> chest = ChestSlotManager::GetChestForSlot(slot); chest && test(*chest))
            return Backend::HasLoggedIn();
    return false;
}

} // namespace

void LeagueUIIndicator::Describe(Description<LeagueUIIndicator>& d) {
    d.Field("displayRoot", &LeagueUIIndicator::displayRoot, Mark::Required);
    d.Field("questsText", &LeagueUIIndicator::questsText, Mark::Required);
    d.Field("showExclamationMarkInsteadOfNumber", &LeagueUIIndicator::showExclamationMarkInsteadOfNumber);
}

bool LeagueUIIndicator::IsAvailableClosedLeagueChest() {
    return AnySlotChest([](const BackendChest& chest) { return chest.State == ChestState::CLOSED; });
}

bool LeagueUIIndicator::IsAvailableUnclaimedLeagueChest() {
    return AnySlotChest([](const BackendChest& chest) {
        return chest.State == ChestState::OPENING && (chest.CanOpen || chest.GetDoneTime() < Time::UtcNow());
    });
}

Routine LeagueUIIndicator::KeepFresh() {
    while (true) {
        const int activityAmount = int(IsAvailableClosedLeagueChest()) + int(IsAvailableUnclaimedLeagueChest()) +
                                   QuestUIIndicator::GetClaimableCount();
        displayRoot->SetActive(activityAmount > 0);
        questsText->SetText(showExclamationMarkInsteadOfNumber ? "!" : std::to_string(activityAmount));
        co_await Seconds(1);
    }
}
