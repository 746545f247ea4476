/*
 * Moves a stored value by a share of its remaining gap on each update, and may snap it once that
 * gap is tiny.
 */
#include "core/widgets/LerpValueHelper.h"

#include "engine/math/Scalars.h"

void LerpValueHelper::Update(float deltaTime, float target) {
    const float rate = target < currentValue ? lerpDecreaseSpeed : lerpIncreaseSpeed;
    targetValue = target;
    // From 0 towards 10 at rate 5, a step of 0.1 seconds gives 5.
    currentValue = Clamp(Lerp(currentValue, target, rate * deltaTime), minValue, maxValue);

    if (clampToZero && target == 0 && std::abs(currentValue) <= MIN_LERP_VALUE)
        currentValue = 0;
    else if (clampToTarget && target > currentValue && target - currentValue <= MIN_LERP_VALUE)
        currentValue = target;
}
