#pragma once

#include "presentation/characters/CharacterCustomizationDef.h"

#include <vector>

/// One driver: the items that the rig wears, at most one in each slot. Copy an authored one before changing it.
class CharacterDef : public Asset {
public:
    enum class Gender { MALE, FEMALE };

    static void Describe(Description<CharacterDef>& d);

    // Each also takes off the item in whose slot the new one forces another.
    void ChangePiece(const Ref<CharacterPieceDef>& piece);
    void ChangeAccessory(const Ref<AccessoryDef>& accessory);
    /// An item of any kind.
    void Wear(const Ref<CharacterCustomizationDef>& item);
    bool IsEquipped(const Ref<CharacterCustomizationDef>& item) const;

    /// Empty when nothing is in that slot.
    Ref<CharacterPieceDef> PieceIn(CharacterPieceType slot) const;
    Ref<AccessoryDef> AccessoryIn(AccessoryType slot) const;

    Gender gender = Gender::MALE;
    /// What a career opponent who is this driver is called.
    std::string characterName;
    Ref<CharacterSkinDef> characterSkinDef;
    /// Empty for that of the default driver.
    Ref<CharacterHairColorDef> characterHairColor;
    /// The template of the skeleton with its Animator.
    Ref<SceneObject> characterRig;
    std::vector<Ref<CharacterPieceDef>> characterPieceDefs;
    std::vector<Ref<AccessoryDef>> accessoryDefs;
};
