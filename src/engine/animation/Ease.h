#pragma once

// clang-format off
enum class Ease {
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,
};
// clang-format on

/// The share of the way after a share of the time. It is exactly 0 and 1 at the ends, and may overshoot between them.
float Eased(Ease ease, float time);
