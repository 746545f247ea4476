#pragma once

#include <functional>
#include <string>
#include <vector>

/// One moment of a race, to look at one of its displays, a weapon or an effect.
struct RaceSample {
    std::string name;
    /// Goes on with the race that is running, or starts one. The player's kart needs an `Autopilot`.
    std::function<void()> show;
};

/// In the order in which few races can show them all.
const std::vector<RaceSample>& RaceSamples();
