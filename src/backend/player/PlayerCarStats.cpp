#include "backend/player/PlayerCarStats.h"

#include "engine/describe/Description.h"

namespace {

int ValueOf(const OrderedMap<std::string, int>& stats, PlayerCarStatType stat) {
    const int* value = stats.Find(EnumName(stat));
    return value ? *value : 0;
}

} // namespace

int PlayerCarStats::GetStat(PlayerCarStatType stat) const {
    return ValueOf(CurrentStats, stat);
}

int PlayerCarStats::GetLastLevelStat(PlayerCarStatType stat) const {
    return ValueOf(LastLevelupStats, stat);
}

void PlayerCarStats::Describe(Description<PlayerCarStats>& d) {
    d.Field("CurrentStats", &PlayerCarStats::CurrentStats);
    d.Field("LastLevelupStats", &PlayerCarStats::LastLevelupStats);
}
