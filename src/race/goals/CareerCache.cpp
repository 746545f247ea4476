/*
 * Keeps the career's rewards in the settings as JSON, with a copy in memory after the first read.
 * `Merge` updates both, and `Forget` drops the copy so that the next access reads the settings
 * again.
 */
#include "race/goals/CareerCache.h"

#include "core/JsonExtensions.h"
#include "engine/documents/Settings.h"

#include <algorithm>

namespace {

constexpr std::string_view cacheKey = "careerCache";

// Takes `records` as `auto&` so that `Merge` gets an iterator it can write through, while `BitsIn`
// can search a constant list.
auto FindRecord(auto& records, int cup, int track) {
    return std::ranges::find_if(
        records, [=](const CareerReward& record) { return record.CupId == cup && record.TrackId == track; });
}

} // namespace

const std::vector<CareerReward>& CareerCache::Records() const {
    using List = std::vector<CareerReward>;
    // A missing or unreadable entry counts as an empty list.
    if (!records)
        records = JsonExtensions::ParseJson<List>(Settings::Text(cacheKey, "[]")).value_or(List());
    return *records;
}

int CareerCache::BitsIn(const std::vector<CareerReward>& records, int cup, int track) {
    const auto found = FindRecord(records, cup, track);
    return found == records.end() ? 0 : found->RewardBits;
}

void CareerCache::Merge(const std::vector<CareerReward>& won) {
    std::vector<CareerReward> merged = Records();
    for (const CareerReward& level : won) {
        // Bits are joined and not replaced: 1 known and 4 won make 5. A level listed twice in
        // `won` still ends up as one record.
        if (const auto known = FindRecord(merged, level.CupId, level.TrackId); known != merged.end())
            known->RewardBits |= level.RewardBits;
        else
            merged.push_back(level);
    }
    Settings::Set(cacheKey, JsonExtensions::GetJsonString(merged));
    Settings::Save();
    records = std::move(merged);
}
