#pragma once

#include "kart/data/KartUpgradeType.h"

#include <string>

template<class T>
class Description;

/// A number that grows with a level scalar from 0 to 1.
struct BaseValueRange {
    static void Describe(Description<BaseValueRange>& d);

    virtual ~BaseValueRange() = default;
    virtual float GetValue(float t) const;

    float DefaultValue = 1;
    float MaxValue = 1;
};

/// A range that the game data can retune, through the entry of its part balance that `SharedValue` names.
struct PartValueRange : BaseValueRange {
    static void Describe(Description<PartValueRange>& d);

    float GetValue(float t) const override;

    std::string SharedValue;
};

/// One value of a part's effect.
struct ValueRange : PartValueRange {
    static void Describe(Description<ValueRange>& d);

    bool ConvertDescriptionPercentage = false;
    /// Shows 1.05 as 5 % and not as 105 %.
    bool SubtractFromPercentages = true;
};

/// A part's factor on one stat of the kart.
struct PartStatModifier : PartValueRange {
    static void Describe(Description<PartStatModifier>& d);

    KartUpgradeType UpgradeType = KartUpgradeType::SPEED;
};
