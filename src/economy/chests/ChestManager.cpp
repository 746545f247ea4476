/*
 * Finds a chest type by name in the shared data and turns it into looks, a scene template, a
 * tooltip or a fixed amount. GetChestVisuals is the step that most of this rests on: it goes from
 * the name to the type, from there to the ID of a look, and then to the look itself. Drops take a
 * path of their own, through chestItemVisuals, and yield copies that may be changed. Both lists
 * need at least one entry, because the fallbacks take the first with at(0), which throws on an
 * empty vector.
 */
#include "economy/chests/ChestManager.h"

#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"

#include <ranges>

namespace {

/// The stop between them is the language's.
std::string TwoSentences(const std::string& phrase, std::string_view secondKey,
                         std::string_view patternKey = "PHRASE_AND_SENTENCE") {
    return Texts::Format(Texts::Of(patternKey), phrase, Texts::Of(secondKey));
}

std::string CurrencyInfo(const SharedChestType& chest, std::string_view currency, std::string_view unitKey,
                         std::string_view useKey) {
    // The drops are lists within a list, which join flattens. The first one that matches decides,
    // and its min is the amount named. The type is lowered before comparing, so currency must be
    // given in lower case.
    for (const SharedChestDrop& drop : chest.Drops | std::views::join)
        if (Texts::Lower(drop.typeInfo) == currency)
            return TwoSentences(Texts::Format(Texts::Of("TOOLTIP_CONTAINS_CURRENCY"), drop.min, Texts::Of(unitKey)),
                                useKey);
    // Without such a drop there is no tooltip, rather than one with a wrong amount.
    return {};
}

std::string KartInfo(const SharedChestType& chest) {
    const SharedChestDrop* drop = chest.TryFindDropOfType("car");
    if (!drop)
        return {};
    // The car of the drop must be known to KartManager, as the definition is used unchecked.
    return Texts::Format(Texts::Of("TOOLTIP_UNLOCK_CAR_LONG"),
                         KartManager::Instance()->GetKartDef(drop->carName)->GetLocalizedName());
}

std::string PartInfo(std::string_view containsKey) {
    // The second sentence is the same for the four rarities; only the first one differs.
    return TwoSentences(Texts::Of(containsKey), "TOOLTIP_PART_USE");
}

// Only the currencies and KART look into the chest; for the other kinds the text depends on the
// kind alone. There is no default label, so a compiler can warn when a new kind lacks a case.
std::string InfoText(InfoTextType kind, const SharedChestType& chest) {
    using enum InfoTextType;
    // clang-format off
    switch (kind) {
    case NONE: break;
    case COINS: return CurrencyInfo(chest, Currency::coins, "SHOP_UNIT_SOFT_CURRENCY", "TOOLTIP_COINS");
    case GEMS: return CurrencyInfo(chest, Currency::gems, "SHOP_UNIT_HARD_CURRENCY", "TOOLTIP_GEMS");
    case POWERPOINTS: return CurrencyInfo(chest, Currency::powerPoints, "SHOP_UNIT_POWERPOINTS", "TOOLTIP_POWERPOINTS");
    case ZESTPASS_SKIN: return Texts::Of("TOOLTIP_UNIQUE_SKIN");
    case ZESTPASS_TRAIL: return Texts::Of("TOOLTIP_UNIQUE_TRAIL");
    case ZESTPASS_PAINTJOB: return TwoSentences(Texts::Of("TOOLTIP_UNIQUE_PAINTJOB"), "TOOLTIP_PAINT_UNLOCKS_CAR");
    case UNIQUE_EMOTE: return Texts::Of("TOOLTIP_UNIQUE_EMOTE");
    case PART_COMMON: return PartInfo("TOOLTIP_CONTAINS_PART_COMMON");
    case PART_RARE: return PartInfo("TOOLTIP_CONTAINS_PART_RARE");
    case PART_EPIC: return PartInfo("TOOLTIP_CONTAINS_PART_EPIC");
    case PART_LEGENDARY: return PartInfo("TOOLTIP_CONTAINS_PART_LEGENDARY");
    case CHEST_SMALL:
    case ZESTPASS_CHEST_1: return Texts::Of("TOOLTIP_CHEST");
    // The chest's own name comes first here, joined by another pattern than the other pairs use.
    case CHEST_LARGE: return TwoSentences(Texts::Of("CHEST_LARGE"), "TOOLTIP_CHEST_BIG", "CRY_AND_SENTENCE");
    case CHEST_HUGE: return TwoSentences(Texts::Of("CHEST_HUGE"), "TOOLTIP_CHEST_BIG", "CRY_AND_SENTENCE");
    case ZESTPASS_CHEST_2: return Texts::Of("TOOLTIP_CHEST_BIG");
    case TRACK: return Texts::Of("TOOLTIP_TRACK");
    case FLIPPED_TRACKS: return Texts::Of("TOOLTIP_FLIPPED_TRACKS");
    case TIMETRIAL: return Texts::Of("TOOLTIP_TIMETRIAL");
    case TEAMS: return Texts::Of("TOOLTIP_TEAMS");
    case KART: return KartInfo(chest);
    case RANDOM_SKIN: return Texts::Of("TOOLTIP_RANDOM_SKIN");
    case UNIQUE_REWARD: return Texts::Of("TOOLTIP_UNIQUE_REWARD");
    }
    // clang-format on
    return {};
}

} // namespace

void ChestManager::Describe(Description<ChestManager>& d) {
    // These two lists are where the lookups below search, and their order matters because the
    // first entry is the fallback.
    d.Field("chestVisuals", &ChestManager::chestVisuals);
    d.Field("chestItemVisuals", &ChestManager::chestItemVisuals);
}

Ref<ChestVisualDef> ChestManager::GetChestVisuals(std::string_view chestName) const {
    // Stays in place if no type has the name, so an unknown chest still goes through the search
    // for a look below.
    std::string_view id = "empty";
    for (const SharedChestType& type : Shared::sharedData().ChestTypes)
        if (type.Name == chestName)
            id = type.ChestVisuals;
    for (const Ref<ChestVisualDef>& look : chestVisuals)
        if (look->ID == id)
            return look;
    Log::Error("Fall back to default chest visuals!");
    // Reached when no look has the ID, be it that of the type or "empty".
    return chestVisuals.at(0);
}

std::string ChestManager::GetChestVisualTemplateName(std::string_view chestName) const {
    return GetChestVisuals(chestName)->templateName;
}

Ref<SceneObject> ChestManager::GetChestTemplate(std::string_view chestName) const {
    const std::string path = "Chests/" + GetChestVisualTemplateName(chestName);
    // The file is looked for with its ending but loaded without it: a templateName of "Gold"
    // checks Chests/Gold.json and loads Chests/Gold. If there is no such file, Tier2Chest takes
    // its place.
    return Assets::Load<SceneObject>(Content::Exists(path + ".json") ? path : "Chests/Tier2Chest");
}

std::string ChestManager::GetInfoText(std::string_view chestName) const {
    const SharedChestType* chest = Shared::GetChestDef(chestName);
    // An unknown chest returns before its look is searched for, since InfoText needs a chest to
    // read.
    return chest ? InfoText(GetChestVisuals(chestName)->InfoTextType, *chest) : "";
}

std::optional<int> ChestManager::GetKnownAmount(std::string_view chestName) {
    const SharedChestType* chest = Shared::GetChestDef(chestName);
    // Exactly one list with exactly one drop may be there; anything more would make the contents
    // depend on more than this amount.
    if (!chest || chest->Drops.size() != 1 || chest->Drops.front().size() != 1)
        return std::nullopt;
    const SharedChestDrop& drop = chest->Drops.front().front();
    // A currency drop from 50 to 50 gives 50, while one from 50 to 80 gives nothing, as the amount
    // is open until the chest is opened.
    return drop.type == "CURRENCY" && drop.min == drop.max ? std::optional(drop.min) : std::nullopt;
}

Ref<ChestItemVisualDef> ChestManager::GetChestItemVisualDef(std::string_view visualID) const {
    for (const Ref<ChestItemVisualDef>& look : chestItemVisuals)
        if (look->itemID == visualID)
            return Assets::Copy(look);
    return Assets::Copy(chestItemVisuals.at(0));
}

Ref<ChestItemVisualDef> ChestManager::GetChestItemVisualDef(const SharedChestDrop& drop) const {
    const Ref<ChestItemVisualDef> look =
        GetChestItemVisualDef(Texts::Upper(drop.typeInfo.empty() ? drop.type : drop.typeInfo));
    if (drop.type == "CURRENCY")
        look->description = std::to_string(drop.min);
    return look;
}
