#pragma once

#include "engine/math/Math.h"
#include "engine/time/Time.h"

/// How much of the way to a target is gone in each frame. After `Restart` it takes half a second to reach full speed.
class SoftStart {
public:
    void Restart() { multiplier = 0; }
    void Skip() { multiplier = 1; }
    /// Once a frame.
    void Advance() { multiplier = Clamp01(multiplier + 2 * Clamp(Time::Delta(), 0.0f, longestFrame)); }
    float Share(float rate) const { return Clamp01(Time::Delta() * rate * multiplier); }

private:
    static constexpr float longestFrame = 0.033f;

    float multiplier = 0;
};
