/*
 * Turns the drops of a chest into a row of small cards, one for each drop that names a part. A
 * chest is first filtered into part ranges, which the second `Initialize` then draws; a caller
 * that already has ranges can start there.
 */
#include "economy/purchase/PartDisplayController.h"

#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "startup/assets/CommonAssetManager.h"

#include <algorithm>

namespace {

// A drop with a minimum of 0 may bring nothing, so it is not announced.
bool NamesPart(const SharedChestDrop& drop) {
    return !drop.partName.empty() && drop.min > 0;
}

} // namespace

void PartDisplayItem::Describe(Description<PartDisplayItem>& d) {
    d.Field("cardImages", &PartDisplayItem::cardImages);
    d.Field("partIcon", &PartDisplayItem::partIcon, Mark::Required);
    d.Field("partCount", &PartDisplayItem::partCount, Mark::Required);
}

void PartDisplayItem::Initialize(const PartRange& range) const {
    partIcon->SetSprite(range.part->Icon);
    partCount->SetText(CurrencyManager::GetRewardValueString({range.min, range.max}));
    for (const Ref<Image>& card : cardImages)
        card->SetSprite(CommonAssetManager::Instance()->LookOf(range.part->Rarity).BackgroundSprite);
}

void PartDisplayController::Describe(Description<PartDisplayController>& d) {
    d.Field("items", &PartDisplayController::items);
}

// Looks at the drops alone. A part that the shared data or `PartHelper` does not know still counts
// here, though `Initialize` leaves it out.
bool PartDisplayController::ShouldVisualizeChest(const SharedChestType& chest) {
    return std::ranges::any_of(chest.Drops, [](const auto& group) { return std::ranges::any_of(group, NamesPart); });
}

void PartDisplayController::Initialize(const SharedChestType& chest) {
    std::vector<PartRange> parts;
    // The groups are flattened in their order, and a part named by two drops gets two cards.
    for (const std::vector<SharedChestDrop>& group : chest.Drops)
        for (const SharedChestDrop& drop : group)
            if (NamesPart(drop) && FindBy(Shared::sharedData().Parts, &SharedCarPart::Name, drop.partName))
                if (const Ref<PartDef> part = PartHelper::Instance()->GetPart(drop.partName))
                    parts.push_back({part, drop.min, drop.max});
    Initialize(parts);
}

void PartDisplayController::Initialize(std::span<const PartRange> parts) {
    // The row is emptied first, so a repeated call replaces the cards, and an empty list leaves
    // none.
    Clear();
    for (const PartRange& range : parts)
        items.Add<PartDisplayItem>()->Initialize(range);
}
