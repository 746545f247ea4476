#pragma once

#include <string_view>

/// Reads the game data's part balance anew at each call, so that an update takes effect at once.
class PartBalanceHelper {
public:
    /// False, with `otherwise`, if there is no entry `id`. An entry that lacks the number gives 0.
    static bool TryGetSharedValue(std::string_view id, std::string_view key, float& value, float otherwise);
    static bool TryGetSharedDefaultValue(std::string_view id, float& value, float otherwise);
    static bool TryGetSharedMaxValue(std::string_view id, float& value, float otherwise);
    static float LoserSpeedBoostCountMultiplier();
};
