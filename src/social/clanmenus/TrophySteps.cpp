#include "social/clanmenus/TrophySteps.h"

#include <algorithm>

std::vector<int> TrophySteps() {
    struct Stretch {
        int end, step;
    };
    std::vector<int> steps{0};
    for (const Stretch stretch : {Stretch{1500, 100}, {3000, 250}, {10'000, 500}, {25'000, 1000}})
        for (int next = steps.back() + stretch.step; next <= stretch.end; next += stretch.step)
            steps.push_back(next);
    return steps;
}

int IndexOfStep(const std::vector<int>& steps, int trophies) {
    const auto found = std::ranges::find(steps, trophies);
    return found == steps.end() ? 0 : int(found - steps.begin());
}
