#pragma once

/// A value that eases towards a target, at one rate upwards and another downwards.
struct LerpValueHelper {
    /// Closer than this, the value may snap to its target.
    static constexpr float MIN_LERP_VALUE = 1e-6f;

    float lerpDecreaseSpeed = 15;
    float lerpIncreaseSpeed = 5;
    float minValue = -0x1p96f;
    float maxValue = 0x1p96f;
    float currentValue = 0;
    float targetValue = 0;
    bool clampToZero = true;
    bool clampToTarget = true;

    void Update(float deltaTime, float target);
    void SetValue(float newValue) { currentValue = targetValue = newValue; }
    bool operator==(const LerpValueHelper&) const = default;
};
