/*
 * Interpolates a number between its first-level and last-level value, with ends that the shared
 * part balance can override. GetValue is virtual, and both ValueRange and PartStatModifier inherit
 * the version of PartValueRange. Each derived Describe registers its base's fields first.
 */
#include "kart/data/ValueRanges.h"

#include "engine/describe/Description.h"
#include "engine/math/Scalars.h"
#include "kart/data/PartBalanceHelper.h"

void BaseValueRange::Describe(Description<BaseValueRange>& d) {
    d.Field("DefaultValue", &BaseValueRange::DefaultValue);
    d.Field("MaxValue", &BaseValueRange::MaxValue);
}

float BaseValueRange::GetValue(float t) const {
    return Lerp(DefaultValue, MaxValue, t);
}

void PartValueRange::Describe(Description<PartValueRange>& d) {
    d.Base<BaseValueRange>();
    d.Field("SharedValue", &PartValueRange::SharedValue);
}

float PartValueRange::GetValue(float t) const {
    if (SharedValue.empty())
        return BaseValueRange::GetValue(t);

    float first = 0, last = 0;
    // The range's own ends are the fallbacks and are written to first and last when the entry is
    // missing, so the returned flags aren't needed. An entry should carry both numbers, since one
    // that it lacks is read as 0.
    PartBalanceHelper::TryGetSharedDefaultValue(SharedValue, first, DefaultValue);
    PartBalanceHelper::TryGetSharedMaxValue(SharedValue, last, MaxValue);
    return Lerp(first, last, t);
}

void ValueRange::Describe(Description<ValueRange>& d) {
    d.Base<PartValueRange>();
    d.Field("ConvertDescriptionPercentage", &ValueRange::ConvertDescriptionPercentage);
    d.Field("SubtractFromPercentages", &ValueRange::SubtractFromPercentages);
}

void PartStatModifier::Describe(Description<PartStatModifier>& d) {
    d.Base<PartValueRange>();
    d.Field("UpgradeType", &PartStatModifier::UpgradeType);
}
