/*
 * Counts once a second what waits for the player among the chest slots and the quests, and shows
 * or hides its display by the sum. The chest tests are small functions that `AnySlotChest` runs
 * over the slots; before login it finds nothing, whatever the slots hold.
 */
#include "progression/leagues/LeagueUIIndicator.h"

#include "backend/client/Backend.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/quests/QuestUIIndicator.h"

namespace {

bool AnySlotChest(bool (*test)(const BackendChest&)) {
    for (int slot = 0; slot < ChestSlotManager::slotCount; ++slot)
        if (const std::optional<BackendChest> chest = ChestSlotManager::GetChestForSlot(slot); chest && test(*chest))
            return Backend::HasLoggedIn();
    return false;
}

bool IsReady(const BackendChest& chest) {
    // The clock counts too, so a chest becomes ready when its time has run out, even if `CanOpen`
    // isn't set yet.
    return chest.State == ChestState::OPENING && (chest.CanOpen || chest.GetDoneTime() < Time::UtcNow());
}

bool IsUnlocking(const BackendChest& chest) {
    return chest.State == ChestState::OPENING && !IsReady(chest);
}

/// Only one chest unlocks at a time, and with the season pass one more may wait behind it.
bool CanStartAnother() {
    // A chest that is ready no longer counts as unlocking, so it doesn't keep another from
    // starting.
    return !AnySlotChest(IsUnlocking) ||
           (ZestPassManager::IsZestPassActive() &&
            !AnySlotChest([](const BackendChest& chest) { return chest.State == ChestState::QUEUED; }));
}

} // namespace

void LeagueUIIndicator::Describe(Description<LeagueUIIndicator>& d) {
    d.Field("displayRoot", &LeagueUIIndicator::displayRoot, Mark::Required);
    d.Field("questsText", &LeagueUIIndicator::questsText, Mark::Required);
    d.Field("showExclamationMarkInsteadOfNumber", &LeagueUIIndicator::showExclamationMarkInsteadOfNumber);
}

bool LeagueUIIndicator::IsAvailableClosedLeagueChest() {
    return CanStartAnother() &&
           AnySlotChest([](const BackendChest& chest) { return chest.State == ChestState::CLOSED; });
}

bool LeagueUIIndicator::IsAvailableUnclaimedLeagueChest() {
    return AnySlotChest(IsReady);
}

Routine LeagueUIIndicator::KeepFresh() {
    while (true) {
        // Each kind of chest adds at most 1, while quests add their number: two closed chests, one
        // ready and 3 quests make 5.
        const int activityAmount = int(IsAvailableClosedLeagueChest()) + int(IsAvailableUnclaimedLeagueChest()) +
                                   QuestUIIndicator::GetClaimableCount();
        displayRoot->SetActive(activityAmount > 0);
        questsText->SetText(showExclamationMarkInsteadOfNumber ? "!" : std::to_string(activityAmount));
        co_await Seconds(1);
    }
}
