#include "presentation/characters/CharacterDef.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace {

template<class Items, class Slot>
auto FindSlot(Items& items, Slot slot) {
    return std::ranges::find_if(items, [&](const auto& item) { return item->type == slot; });
}

template<class Item, class Slot>
Ref<Item> FirstIn(const std::vector<Ref<Item>>& items, Slot slot) {
    const auto worn = FindSlot(items, slot);
    return worn == items.end() ? nullptr : *worn;
}

/// Whether it took the place of another.
template<class Item>
bool PutOn(std::vector<Ref<Item>>& items, const Ref<Item>& item) {
    const auto worn = FindSlot(items, item->type);
    if (worn == items.end()) {
        items.push_back(item);
        return false;
    }
    *worn = item;
    return true;
}

template<class Item, class Slot>
void TakeOff(std::vector<Ref<Item>>& items, Slot slot) {
    if (const auto worn = FindSlot(items, slot); worn != items.end())
        items.erase(worn);
}

} // namespace

void CharacterDef::Describe(Description<CharacterDef>& d) {
    d.Field("gender", &CharacterDef::gender);
    d.Field("characterName", &CharacterDef::characterName);
    d.Field("characterSkinDef", &CharacterDef::characterSkinDef);
    d.Field("characterHairColor", &CharacterDef::characterHairColor);
    d.Field("characterRig", &CharacterDef::characterRig);
    d.Field("characterPieceDefs", &CharacterDef::characterPieceDefs);
    d.Field("accessoryDefs", &CharacterDef::accessoryDefs);
}

void CharacterDef::ChangePiece(const Ref<CharacterPieceDef>& piece) {
    const Ref<CharacterPieceDef> forced = piece->forcedPiece;
    PutOn(characterPieceDefs, piece);
    if (forced)
        TakeOff(characterPieceDefs, forced->type);
}

void CharacterDef::ChangeAccessory(const Ref<AccessoryDef>& accessory) {
    const Ref<AccessoryDef> forced = accessory->forcedAccessory;
    if (PutOn(accessoryDefs, accessory) && forced)
        TakeOff(accessoryDefs, forced->type);
}

bool CharacterDef::IsEquipped(const Ref<CharacterCustomizationDef>& item) const {
    const auto isItem = [&](const auto& worn) { return worn.Get() == item.Get(); };
    return item && (std::ranges::any_of(characterPieceDefs, isItem) || std::ranges::any_of(accessoryDefs, isItem) ||
                    isItem(characterSkinDef) || isItem(characterHairColor));
}

Ref<CharacterPieceDef> CharacterDef::PieceIn(CharacterPieceType slot) const {
    return FirstIn(characterPieceDefs, slot);
}

Ref<AccessoryDef> CharacterDef::AccessoryIn(AccessoryType slot) const {
    return FirstIn(accessoryDefs, slot);
}
