/*
 * Finds the name, background and colour that belong to a rarity. GetRarityData gives null for a
 * rarity that the list lacks, whereas LookOf falls back to the first entry, so `rarities` must
 * hold at least one.
 */
#include "startup/assets/CommonAssetManager.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"

std::string RarityData::RarityText() const {
    return Texts::Of(LocalizationKey);
}

void RarityData::Describe(Description<RarityData>& d) {
    d.Field("Rarity", &RarityData::Rarity);
    d.Field("LocalizationKey", &RarityData::LocalizationKey);
    d.Field("BackgroundSprite", &RarityData::BackgroundSprite);
    d.Field("Color", &RarityData::Color);
}

void CommonAssetManager::Describe(Description<CommonAssetManager>& d) {
    d.Field("rarities", &CommonAssetManager::rarities);
}

// With duplicates the first entry wins. The pointer leads into `rarities` itself, so it must not
// be kept across a change to that list.
const RarityData* CommonAssetManager::GetRarityData(Rarity rarity) const {
    const auto found = std::ranges::find(rarities, rarity, &RarityData::Rarity);
    return found == rarities.end() ? nullptr : &*found;
}

const RarityData* CommonAssetManager::GetRarityData(std::string_view rarity) const {
    const auto found =
        std::ranges::find(rarities, rarity, [](const RarityData& data) { return EnumName(data.Rarity); });
    return found == rarities.end() ? nullptr : &*found;
}

const RarityData& CommonAssetManager::LookOf(Rarity rarity) const {
    const RarityData* found = GetRarityData(rarity);
    return found ? *found : GetDefaultRarity();
}
