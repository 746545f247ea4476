#pragma once

namespace Tessaly {

enum class EasingType {
    LINEAR,
    SINE_IN,
    SINE_IN_OUT,
    SINE_OUT,
    EASE_OUT,
    BOUNCE_OUT,
    ELASTIC_IN,
    ELASTIC_OUT,
    ELASTIC_INOUT,
};

/// The curves of the action library, for `t` from 0 to 1. They are not the engine's: `EaseOut` starts slowly.
namespace Easing {

float Tick(float t, EasingType easingType);

float Linear(float t);
float SineIn(float t);
float SineOut(float t);
float SineInOut(float t);
float EaseOut(float t);
float BounceOut(float t);
float ElasticIn(float t);
float ElasticOut(float t);
float ElasticInOut(float t);

} // namespace Easing
} // namespace Tessaly
