#pragma once

#include "backend/player/BackendRecords.h"
#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"

#include <optional>
#include <string>
#include <vector>

/// The screen on which every claimed chest is opened. A claimer calls `PrepareChest`, so that the chest drops, and
/// `OnOpenChest` once the backend's reply is in; the screen then deals the player record's rewards as cards.
class ChestOpenMenuController : public SingletonBehaviour<ChestOpenMenuController> {
public:
    static constexpr const char* menuState = "CHEST_OPEN";

    /// The rewards of the chest of this name have arrived.
    static inline Event<std::string> OnChestCollected;
    static inline Event<> onChestDrop;
    /// A card comes out of the chest of this name.
    static inline Event<std::string> onChestOpen;
    /// A card is dealt, or lands in the summary's row.
    static inline Event<> onChestItemReceived;
    /// The summary of the chest of this name begins.
    static inline Event<std::string> onAllCardsDisplayed;
    /// The player leaves; true if for the garage.
    static inline Event<bool> onViewClose;
    /// "SKIN" or "CARSKIN", and the item's id.
    static inline Event<std::string, std::string> OnCustomizationUnlocked;

    static inline std::string currentChestName;

    static void PrepareChest(const std::string& chestName);
    /// For the chest that a store item grants; an unknown id stands for the first item.
    static void PreparePurchasableChest(const std::string& purchasableItemID);
    /// `chestPrice` is what the claim cost in gems. It may come at any time after `PrepareChest`, also while the screen
    /// still waits for a change of the menu to end.
    static void OnOpenChest(int chestPrice);

    bool DontDestroy() const override { return false; }

private:
    /// Have arrived since the last `PrepareChest`, and are no cards yet.
    static inline std::optional<std::vector<BackendReward>> waitingRewards;
};
