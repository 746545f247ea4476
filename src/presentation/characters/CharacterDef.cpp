#include "presentation/characters/CharacterDef.h"

#include "engine/describe/Description.h"

namespace {

template<class Item, class Slot>
Ref<Item> FirstIn(const std::vector<Ref<Item>>& items, Slot slot) {
    for (const Ref<Item>& item : items)
        if (item->type == slot)
            return item;
    return {};
}

} // namespace

void CharacterDef::Describe(Description<CharacterDef>& d) {
    d.Field("characterName", &CharacterDef::characterName);
    d.Field("characterSkinDef", &CharacterDef::characterSkinDef);
    d.Field("characterHairColor", &CharacterDef::characterHairColor);
    d.Field("characterPieceDefs", &CharacterDef::characterPieceDefs);
    d.Field("accessoryDefs", &CharacterDef::accessoryDefs);
}

Ref<CharacterPieceDef> CharacterDef::PieceIn(CharacterPieceType slot) const {
    return FirstIn(characterPieceDefs, slot);
}

Ref<AccessoryDef> CharacterDef::AccessoryIn(AccessoryType slot) const {
    return FirstIn(accessoryDefs, slot);
}
