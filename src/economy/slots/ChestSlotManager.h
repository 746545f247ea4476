#pragma once

#include "backend/player/BackendRecords.h"
#include "economy/slots/ChestSlotState.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <optional>
#include <vector>

class ChestSlotVisualHelper;

/// The slots of the home screen, in which the chests from races wait. The backend owns the chests and their timers:
/// this shows the player's record, and sends what a press on a slot asks for.
class ChestSlotManager : public Component {
public:
    static constexpr int slotCount = 4;

    /// Tells what it cost in gems.
    static inline Event<int> OnOpenEarlyChest;
    /// How many chests the slots held when they were last seen, so that a new one can drop in.
    static inline std::optional<int> previousChestCount;

    static void Describe(Description<ChestSlotManager>& d);
    static std::optional<BackendChest> GetChestForSlot(int slot);
    /// There is no room for another chest.
    static bool AreSlotsFull();

    void OnEnable() override;
    void OnDisable() override;
    void OnFocus(bool focused) override;

    /// Fills the slots from the player's record. With `animate`, a chest that is new drops in. The last tells whether
    /// the player's reminder of the next chest may have to change.
    void InitChests(bool animate = true, bool scheduleLeagueNotifications = false);
    ChestSlotState GetSlotState(int slot) const;
    /// Only one chest unlocks at a time.
    bool CanStartOpen() const { return !IsAnySlot(ChestSlotState::UNLOCKING); }
    /// With the season pass, one more may wait behind it.
    bool CanStartQueue() const;

    void OnSlotButtonPressed(int slot);

private:
    static constexpr int maxRequestRetries = 3;

    void ShowChests(const std::vector<BackendChest>& chests) const;
    bool IsAnySlot(ChestSlotState state) const;
    void OnBackendUpdate();
    void RefreshTapIndicators();
    /// False, with all retries back for the next request, when none is left.
    bool TakeRetry();

    void StartUnlocking(int chestId);
    void OnStartAnswered(int chestId, bool succeeded);
    void Open(const BackendChest& chest);
    void OfferEarlyOpening(const BackendChest& chest);
    void OpenEarly(int chestId, int price);
    void HalveTime(int chestId);
    void OnTimeHalved(const BackendChest& chest, int price, bool succeeded);
    void OnEarlyOpeningEnded(int chestId, int price, bool succeeded);
    void PressSlotOf(int chestId);

    std::vector<Ref<ChestSlotVisualHelper>> chestSlots;

    /// A timer is being started, and presses that would send another request are refused.
    bool claiming = false;
    int requestRetriesLeft = maxRequestRetries;
    /// The chest of the popup about opening early.
    int offeredChestId = 0;
};
