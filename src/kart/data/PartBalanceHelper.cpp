/*
 * Looks up single numbers in the shared part balance, with the lookups by id going through
 * TryGetSharedValue.
 */
#include "kart/data/PartBalanceHelper.h"

#include "backend/data/Shared.h"
#include "backend/data/SharedData.h"

bool PartBalanceHelper::TryGetSharedValue(std::string_view id, std::string_view key, float& value, float otherwise) {
    const Json* entry = Shared::sharedData().PartBalance.Find(id);
    // The fallback stands in for a missing entry only. With a fallback of 1.2, an entry without
    // the key still gives 0, and the result is true.
    value = entry ? entry->Get(key, 0.0f) : otherwise;
    return entry != nullptr;
}

bool PartBalanceHelper::TryGetSharedDefaultValue(std::string_view id, float& value, float otherwise) {
    return TryGetSharedValue(id, "DefaultValue", value, otherwise);
}

bool PartBalanceHelper::TryGetSharedMaxValue(std::string_view id, float& value, float otherwise) {
    return TryGetSharedValue(id, "MaxValue", value, otherwise);
}

float PartBalanceHelper::LoserSpeedBoostCountMultiplier() {
    return Shared::sharedData().PartBalance["LOSER_SPEED_BOOST"].Get("CountMultiplier", 0.5f);
}
