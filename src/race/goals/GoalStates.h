#pragma once

#include <array>

/// The medals of one career level: that of the race goal, then those of the two extra goals.
using GoalStates = std::array<bool, 3>;

constexpr GoalStates GoalStatesOf(int bits) {
    return {(bits & 1) != 0, (bits & 2) != 0, (bits & 4) != 0};
}

constexpr int CountMedals(const GoalStates& states) {
    return states[0] + states[1] + states[2];
}
