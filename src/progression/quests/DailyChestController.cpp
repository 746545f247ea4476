#include "progression/quests/DailyChestController.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/time/Time.h"

int DailyChestController::GetCurrentActiveSlotIndex() {
    const std::vector<DateTime>& dates = User::Me()->DailyQuestTimersDate;
    if (dates.size() < slotCount)
        return 0;
    int active = 0;
    for (int slot = 1; slot < slotCount; ++slot)
        if (dates[slot] < dates[slot - 1])
            active = slot;
    return active;
}

DailyChestSlotState DailyChestController::GetChestSlotState(int slot) {
    const int active = GetCurrentActiveSlotIndex();
    if (slot != active)
        return slot < active ? DailyChestSlotState::CLAIMED : DailyChestSlotState::UNAVAILABLE;
    const std::optional<DateTime> date = GetDailyQuestTargetDateTime(slot);
    return date && *date <= Time::UtcNow() && Backend::HasLoggedIn() ? DailyChestSlotState::CLAIMABLE
                                                                     : DailyChestSlotState::WAITING;
}

std::optional<DateTime> DailyChestController::GetDailyQuestTargetDateTime(int slot) {
    const std::vector<DateTime>& dates = User::Me()->DailyQuestTimersDate;
    return slot < std::ssize(dates) ? std::optional(dates[slot]) : std::nullopt;
}
