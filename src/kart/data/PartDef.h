#pragma once

#include "backend/data/Rarity.h"
#include "engine/assets/Asset.h"
#include "kart/data/ValueRanges.h"

#include <string>
#include <vector>

class Sprite;

/// One line of what the garage tells about a part: a value now, and what the next level adds.
struct StatRowContent {
    std::string Title;
    float Value = 0;
    float Increase = 0;
    bool Percentage = false;
};

/// An upgrade that is fitted to a kart. The asset's name is the part's id, and the id's ending names its effect.
class PartDef : public Asset {
public:
    static void Describe(Description<PartDef>& d);

    /// The key of a stat's name.
    static std::string GetEffectLocalization(KartUpgradeType type);

    const std::string& Name() const { return name; }
    /// 1, the neutral factor, for a value that the part doesn't have.
    float GetValue(float t, int index) const;
    std::string GetFriendlyName() const;
    std::string GetRarityTranslation() const;
    /// For the level scalars of this level and of the next.
    std::vector<StatRowContent> GetEffectDescription(float current, float next) const;

    std::string FriendlyName;
    Ref<Sprite> Icon;
    ::Rarity Rarity = ::Rarity::COMMON;
    std::string PartDescription;
    /// How fast a smoothed effect rises and falls.
    float LerpIncreaseSpeedMult = 1;
    float LerpDecreaseSpeedMult = 1;
    std::vector<ValueRange> Values;
    /// One key for each value.
    std::vector<std::string> ValueTitleLocalizations;
    std::vector<PartStatModifier> StatModifiers;
    std::string DeveloperHints;
};
