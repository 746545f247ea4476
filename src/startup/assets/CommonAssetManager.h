#pragma once

#include "backend/data/Rarity.h"
#include "core/SingletonBehaviour.h"
#include "engine/math/Color.h"

class Sprite;

/// The look of one rarity, wherever a part, a card or an offer shows it.
struct RarityData {
    ::Rarity Rarity = ::Rarity::COMMON;
    std::string LocalizationKey;
    Ref<Sprite> BackgroundSprite;
    /// Of its name.
    ::Color Color;

    /// Its name in the player's language.
    std::string RarityText() const;

    static void Describe(Description<RarityData>& d);
};

/// Holds the look of each rarity.
class CommonAssetManager : public SingletonBehaviour<CommonAssetManager> {
public:
    static void Describe(Description<CommonAssetManager>& d);

    /// Null if there is none. The text must be the rarity's name exactly, such as "EPIC".
    const RarityData* GetRarityData(Rarity rarity) const;
    const RarityData* GetRarityData(std::string_view rarity) const;
    const RarityData& GetDefaultRarity() const { return rarities.at(0); }
    /// The default one stands in for one that is missing.
    const RarityData& LookOf(Rarity rarity) const;

    std::vector<RarityData> rarities;
};
