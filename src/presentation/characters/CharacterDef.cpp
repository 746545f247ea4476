/*
 * Keeps a driver's outfit as two lists, pieces and accessories, plus one skin and one hair colour.
 * Wear sorts an item by its class and passes pieces and accessories on to PutOn, which keeps the
 * lists at one item per slot; the queries then search the same lists. Items are shared references,
 * so a change of outfit swaps references and leaves the items themselves untouched.
 */
#include "presentation/characters/CharacterDef.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace {

// A linear search that dereferences the entries unchecked, so the lists must not hold empty
// references.
template<class Items, class Slot>
auto FindSlot(Items& items, Slot slot) {
    return std::ranges::find_if(items, [&](const auto& item) { return item->type == slot; });
}

template<class Item, class Slot>
Ref<Item> FirstIn(const std::vector<Ref<Item>>& items, Slot slot) {
    const auto worn = FindSlot(items, slot);
    return worn == items.end() ? nullptr : *worn;
}

/// The item that it forces is built from the item itself, so that one's slot is left empty.
template<class Item>
void PutOn(std::vector<Ref<Item>>& items, Ref<Item> item, Ref<Item> forced) {
    // Replacing in place keeps the order of the list. With a head A and hair B worn, putting on a
    // head C that forces hair D first gives C and B, then B is erased and C alone remains; D is
    // reached through C.
    if (const auto worn = FindSlot(items, item->type); worn != items.end())
        *worn = item;
    else
        items.push_back(item);
    if (const auto inTheWay = forced ? FindSlot(items, forced->type) : items.end(); inTheWay != items.end())
        items.erase(inTheWay);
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
    PutOn(characterPieceDefs, piece, piece->forcedPiece);
}

void CharacterDef::ChangeAccessory(const Ref<AccessoryDef>& accessory) {
    PutOn(accessoryDefs, accessory, accessory->forcedAccessory);
}

void CharacterDef::Wear(const Ref<CharacterCustomizationDef>& item) {
    if (const auto piece = item.As<CharacterPieceDef>())
        ChangePiece(piece);
    else if (const auto accessory = item.As<AccessoryDef>())
        ChangeAccessory(accessory);
    else if (const auto skin = item.As<CharacterSkinDef>())
        characterSkinDef = skin;
    else if (const auto hairColor = item.As<CharacterHairColorDef>())
        characterHairColor = hairColor;
}

// Compares identity, not names, so a copy of a worn item does not count, nor does an item that is
// present just because another forces it. The test for an empty item matters because the hair
// colour may be empty too, and two empty references would match.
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
