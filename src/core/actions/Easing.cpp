/*
 * Bends a progress from 0 to 1 into a curve, which `Tick` picks by its type; the elastic ones
 * leave that range on their way.
 */
#include "core/actions/Easing.h"

#include "engine/math/Scalars.h"

namespace Tessaly::Easing {
namespace {

// A sine with a period of 0.4, shifted by a quarter of it to be -1 at 0. That lets `ElasticOut`
// rise from 1 * -1 + 1 = 0.
float Swing(float t) {
    return std::sin((t - 0.1f) * 2 * pi / 0.4f);
}

} // namespace

float Tick(float t, EasingType easingType) {
    switch (easingType) {
    case EasingType::SINE_IN:
        return SineIn(t);
    case EasingType::SINE_IN_OUT:
        return SineInOut(t);
    case EasingType::SINE_OUT:
        return SineOut(t);
    case EasingType::EASE_OUT:
        return EaseOut(t);
    case EasingType::BOUNCE_OUT:
        return BounceOut(t);
    case EasingType::ELASTIC_IN:
        return ElasticIn(t);
    case EasingType::ELASTIC_OUT:
        return ElasticOut(t);
    case EasingType::ELASTIC_INOUT:
        return ElasticInOut(t);
    default:
        return Linear(t);
    }
}

float Linear(float t) {
    return t;
}

float SineIn(float t) {
    return 1 - std::cos(t * pi * 0.5f);
}

float SineOut(float t) {
    return std::sin(t * pi * 0.5f);
}

float SineInOut(float t) {
    return (std::cos(pi * t) - 1) * -0.5f;
}

float EaseOut(float t) {
    return t * t;
}

float BounceOut(float t) {
    // 7.5625 is 2.75 squared, which makes neighbouring arcs meet at 1: at t = 1 / 2.75 the first
    // gives 1 and the second 0.25 + 0.75.
    const auto arc = [t](float middle, float lowest) { return 7.5625f * Square(t - middle / 2.75f) + lowest; };
    if (t < 1 / 2.75)
        return arc(0, 0);
    if (t < 2 / 2.75)
        return arc(1.5f, 0.75f);
    if (t < 2.5 / 2.75)
        return arc(2.25f, 0.9375f);
    return arc(2.625f, 0.984375f);
}

float ElasticIn(float t) {
    return t == 0 || t == 1 ? t : -std::exp2(10 * (t - 1)) * Swing(t - 1);
}

float ElasticOut(float t) {
    return t == 0 || t == 1 ? t : std::exp2(-10 * t) * Swing(t) + 1;
}

float ElasticInOut(float t) {
    // Runs from -1 to 1; at 0 both branches give 0.5, so the halves join.
    const float s = 2 * t - 1;
    return s < 0 ? -0.5f * std::exp2(10 * s) * Swing(s) : std::exp2(-10 * s) * Swing(s) * 0.5f + 1;
}

} // namespace Tessaly::Easing
