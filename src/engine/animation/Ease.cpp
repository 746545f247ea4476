/*
 * Computes easing curves from one formula for each family. EasedIn gives the in curve; Eased
 * mirrors it for out and joins two halves for in-out. Ease and Family must keep the same order,
 * with three entries to a family, since the family is found by division.
 */
#include "engine/animation/Ease.h"

#include "engine/math/Scalars.h"

namespace {

/// In the order of `Ease`, which has in, out and in-out for each.
enum class Family { Sine, Quad, Cubic, Back, Elastic, Bounce };

// Arcs of one parabola that meet at 1, with low points at 0, 0.75, 0.9375 and 0.984375.
float BounceOut(float t) {
    constexpr float steepness = 7.5625f;
    constexpr float span = 2.75f;
    if (t < 1 / span)
        return steepness * t * t;
    if (t < 2 / span)
        return steepness * Square(t - 1.5f / span) + 0.75f;
    if (t < 2.5f / span)
        return steepness * Square(t - 2.25f / span) + 0.9375f;
    return steepness * Square(t - 2.625f / span) + 0.984375f;
}

/// Where a curve is one half of an in-out, back and elastic swing further and slower.
float EasedIn(Family family, float t, bool half) {
    switch (family) {
    case Family::Sine:
        return 1 - std::cos(t * pi / 2);
    case Family::Quad:
        return t * t;
    case Family::Cubic:
        return t * t * t;
    case Family::Back: {
        const float overshoot = half ? 1.70158f * 1.525f : 1.70158f;
        // Below 0 until t reaches overshoot / (overshoot + 1), about 0.63 for a whole curve.
        return t * t * ((overshoot + 1) * t - overshoot);
    }
    case Family::Elastic: {
        const float period = half ? 0.45f : 0.3f;
        return std::exp2(10 * (t - 1)) * std::cos((t - 1) * 2 * pi / period);
    }
    case Family::Bounce:
        return 1 - BounceOut(1 - t);
    }
    return t;
}

} // namespace

float Eased(Ease ease, float time) {
    // The ends are settled first, as the elastic formula gives about -0.0005 at 0.
    if (ease == Ease::Linear || time <= 0 || time >= 1)
        return Clamp01(time);
    // InOutQuad is number 5: 5 / 3 is 1, Quad, and 5 % 3 is 2, in-out.
    const int number = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const auto family = static_cast<Family>(number / 3);
    if (number % 3 == 0)
        return EasedIn(family, time, false);
    if (number % 3 == 1)
        return 1 - EasedIn(family, 1 - time, false);
    // InOutQuad at 0.25 gives 0.5 squared and halved, 0.125; at 0.75 it gives 1 - 0.125 = 0.875.
    return time < 0.5f ? EasedIn(family, 2 * time, true) / 2 : 1 - EasedIn(family, 2 - 2 * time, true) / 2;
}
