#pragma once

#include "engine/time/DateTime.h"

#include <optional>

/// A daily chest: claimed already, due, still on its way, or behind one that isn't claimed yet.
enum class DailyChestSlotState { CLAIMABLE, CLAIMED, WAITING, UNAVAILABLE };

/// The three daily chests, which unlock one after the other. The player's record has a date for each; a claimed chest's
/// lies behind that of the next, so the one to come stands where the dates drop.
class DailyChestController {
public:
    static constexpr int slotCount = 3;

    static int GetCurrentActiveSlotIndex();
    static DailyChestSlotState GetChestSlotState(int slot);
    static bool IsAnyChestSlotClaimable() {
        return GetChestSlotState(GetCurrentActiveSlotIndex()) == DailyChestSlotState::CLAIMABLE;
    }
    /// Nothing while the record has no date for the slot.
    static std::optional<DateTime> GetDailyQuestTargetDateTime(int slot);
};
