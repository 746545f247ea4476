#pragma once

#include "engine/describe/TypeOf.h"

/// How finely karts are predicted that are nearer to the player's than `MaxDistance` metres.
struct ExtrapolationAccuracy {
    int MaxDistance = 0;
    int MaxSamples = 0;
    /// How many fixed steps a predicted step lasts.
    float FixedStepMultiplier = 0;

    static void Describe(Description<ExtrapolationAccuracy>& d);
};
