#include "garage/drivers/Wardrobe.h"

#include "backend/player/User.h"
#include "presentation/characters/CharacterBuilder.h"
#include "ui/marks/NewItemNotificationController.h"

#include <algorithm>
#include <ranges>
#include <tuple>

namespace Wardrobe {
namespace {

bool IsOwned(const CharacterCustomizationDef& item) {
    return item.alwaysUnlocked || std::ranges::count(User::Me()->CharacterPieces, item.name) > 0;
}

template<std::ranges::range Items>
Shelf ShelfOf(std::string headerKey, Items items) {
    Shelf shelf{std::move(headerKey), {items.begin(), items.end()}};
    std::ranges::sort(shelf.items, {}, [](const Ref<CharacterCustomizationDef>& item) {
        return std::tuple(!IsOwned(*item), item->orderNumber, std::string_view(item->name));
    });
    return shelf;
}

auto InSlot(auto slot) {
    return std::views::filter([slot](const auto& item) { return item->type == slot; });
}

Shelf ShelfOf(std::string headerKey, CharacterPieceType slot) {
    return ShelfOf(std::move(headerKey), CharacterBuilder::Instance()->GetCharacterPieces() | InSlot(slot));
}

Shelf ShelfOf(std::string headerKey, AccessoryType slot) {
    return ShelfOf(std::move(headerKey), CharacterBuilder::Instance()->GetAccessories() | InSlot(slot));
}

} // namespace

std::vector<Shelf> ShelvesOf(std::string_view tab) {
    using enum CharacterPieceType;
    using enum AccessoryType;
    const CharacterBuilder& builder = *CharacterBuilder::Instance();
    if (tab == "SKIN")
        return {ShelfOf("GARAGE_HEADER_SKINCOLOR", builder.GetCharacterSkins()),
                ShelfOf("GARAGE_HEADER_HAIRCOLOR", builder.GetHairColors())};
    if (tab == "HEADWEAR")
        return {ShelfOf("GARAGE_HEADER_HEAD", HEAD), ShelfOf("GARAGE_HEADER_FACE", EYES),
                ShelfOf("GARAGE_HEADER_HAIR", HAIR), ShelfOf("GARAGE_HEADER_BEARDS", BEARD)};
    if (tab == "ACCESSORY")
        return {ShelfOf("GARAGE_HEADER_HEADWEAR", HEADWEAR), ShelfOf("GARAGE_HEADER_HAT", HAT),
                ShelfOf("GARAGE_HEADER_MASKS", MASK), ShelfOf("GARAGE_HEADER_HELMET", HELMET)};
    if (tab == "UPPER_BODY")
        return {ShelfOf("GARAGE_HEADER_BODY", BODY), ShelfOf("GARAGE_HEADER_GLOVES", HANDS),
                ShelfOf("GARAGE_HEADER_EXTRA", EXTRA)};
    if (tab == "LOWER_BODY")
        return {ShelfOf("GARAGE_HEADER_LEGS", LEGS), ShelfOf("GARAGE_HEADER_FEET", FEET)};
    return {};
}

bool CanWear(const CharacterCustomizationDef& item) {
    return IsOwned(item) && item.GetDownloadStatus();
}

bool IsNew(const CharacterCustomizationDef& item) {
    return !item.alwaysUnlocked && CanWear(item) && NewItemNotificationController::Instance()->IsNewItem(item.name);
}

int NewItemCount(std::string_view tab) {
    int count = 0;
    for (const Shelf& shelf : ShelvesOf(tab))
        for (const Ref<CharacterCustomizationDef>& item : shelf.items)
            count += IsNew(*item);
    return count;
}

} // namespace Wardrobe
