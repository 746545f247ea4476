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

std::vector<std::string> TrophyTexts() {
    std::vector<std::string> texts;
    for (const int step : TrophySteps())
        texts.push_back(std::to_string(step));
    return texts;
}

int IndexOfStep(int trophies) {
    const std::vector<int> steps = TrophySteps();
    const auto found = std::ranges::find(steps, trophies);
    return found == steps.end() ? 0 : int(found - steps.begin());
}
