#pragma once

#include "presentation/characters/CharacterCustomizationDef.h"

#include <string_view>
#include <vector>

/// What the driver's menu offers, and where.
namespace Wardrobe {

/// The items of one slot: those that the player owns first, then as their authors ordered them, then by name.
struct Shelf {
    std::string headerKey;
    std::vector<Ref<CharacterCustomizationDef>> items;
};

/// Of "SKIN", "HEADWEAR", "ACCESSORY", "UPPER_BODY" or "LOWER_BODY"; any other tab has none.
std::vector<Shelf> ShelvesOf(std::string_view tab);
/// The player owns it, and its art is on this device.
bool CanWear(const CharacterCustomizationDef& item);
/// It was won and hasn't been picked yet.
bool IsNew(const CharacterCustomizationDef& item);
int NewItemCount(std::string_view tab);

} // namespace Wardrobe
