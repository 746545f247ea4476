#pragma once

#include "presentation/characters/CharacterCustomizationDef.h"

#include <vector>

/// One driver: the items that the shared figure wears, at most one in each slot.
class CharacterDef : public Asset {
public:
    static void Describe(Description<CharacterDef>& d);

    /// Empty when nothing is in that slot.
    Ref<CharacterPieceDef> PieceIn(CharacterPieceType slot) const;
    Ref<AccessoryDef> AccessoryIn(AccessoryType slot) const;

    /// What a career opponent who is this driver is called.
    std::string characterName;
    Ref<CharacterSkinDef> characterSkinDef;
    /// May be empty.
    Ref<CharacterHairColorDef> characterHairColor;
    std::vector<Ref<CharacterPieceDef>> characterPieceDefs;
    std::vector<Ref<AccessoryDef>> accessoryDefs;
};
