#pragma once

#include "engine/scene/Component.h"
#include "garage/drivers/StandingDriver.h"
#include "presentation/characters/CharacterDef.h"

#include <string>
#include <variant>

/// The driver who stands in the garage to be dressed. What is put on goes into the player's record; what is only tried
/// on leaves no trace.
class CharacterSelector : public Component {
public:
    using Item = Ref<CharacterCustomizationDef>;

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

    /// Dresses the driver as the player's record says, unless that is how they stand there.
    void ShowStoredLook();
    /// Ends a try-on, and puts the item on: for good, or as the next try-on.
    void SelectDef(const Item& item, bool temporary);
    void UnequipTemporary();

    /// An item that stands for wearing nothing counts as worn while its slot is empty.
    bool IsEquipped(const Item& item) const;
    /// Whether something that is worn keeps the item's slot from showing, as a helmet does with hair.
    bool IsCovered(const Item& item) const;
    const Ref<SceneObject>& Character() const { return driver.Character(); }

private:
    using Slot = std::variant<std::monostate, CharacterPieceType, AccessoryType>;

    void UpdateCharacter();
    void ReactTo(const Item& item);
    void OnPartUpgraded(const std::string& partName, int coins, int parts);

    Ref<CharacterDef> characterDef;
    /// The whole look from before a try-on, since one item can take others off. Empty while nothing is tried on.
    Ref<CharacterDef> previousDef;
    StandingDriver driver;
    /// The record's entry that the look was read from or written to.
    std::string storedLook;
    /// Going through the items of one slot gets one reaction only.
    Slot lastReactionSlot;
};
