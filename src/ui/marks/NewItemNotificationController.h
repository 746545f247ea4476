#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "ui/marks/OwnedItems.h"

/// Notices what the player wins, and calls it new until they pick it, across restarts. "Paint jobs" are trails and
/// decals too, and "items" are what the driver wears.
class NewItemNotificationController : public SingletonBehaviour<NewItemNotificationController> {
public:
    /// Something has become new, or is so no longer.
    static inline Event<> OnMarksChanged;

    void OnAwake() override;

    void KartSeen(const std::string& kartID) { Seen(OwnedKarts, kartID); }
    void KartPartSeen(const std::string& name) { Seen(OwnedKartParts, name); }
    void PaintJobSeen(const std::string& name) { Seen(OwnedPaintJobs, name); }
    void CustomizationItemSeen(const std::string& name) { Seen(OwnedCustomizationItems, name); }
    /// All that the open screen lists counts as seen.
    void ClearIndicators();

    bool IsNewKart(const std::string& kartID) const { return OwnedKarts.IsNew(kartID); }
    bool IsNewPart(const std::string& name) const { return OwnedKartParts.IsNew(name); }
    bool IsNewItem(const std::string& name) const { return OwnedCustomizationItems.IsNew(name); }
    /// Never one that everybody owns.
    bool IsNewPaintJob(const std::string& kartID, const std::string& name) const;
    bool AnyNewKarts() const { return !OwnedKarts.NewIds().empty(); }
    bool AnyNewParts() const { return !OwnedKartParts.NewIds().empty(); }
    bool AnyNewItems() const { return !OwnedCustomizationItems.NewIds().empty(); }
    bool AnyNewPartsForKart(const std::string& kartID) const;
    bool AnyNewPaintJobs() const;
    bool AnyNewPaintJobsForKart(const std::string& kartID) const;
    /// Whether the menu state of this id lists something new.
    bool AnyNewOn(std::string_view screen) const;

private:
    struct Counts {
        std::size_t items = 0, karts = 0, paintJobs = 0, parts = 0;

        static Counts OfPlayer();
        bool operator==(const Counts&) const = default;
    };

    static void Seen(OwnedItems& kind, const std::string& id);
    void LoadOwnedItems();
    void OnBackendUpdate();
    void UpdateOwnedItems(const Counts& counts);

    OwnedItems OwnedCustomizationItems{"NewCustomizationItems"}, OwnedPaintJobs{"NewPaintjobs"},
        OwnedKartParts{"NewKartParts"}, OwnedKarts{"NewKarts"};
    Counts previous;
    /// Whose things these are. What the next player's record brings along isn't new.
    int ownerId = 0;
};
