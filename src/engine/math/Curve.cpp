/*
 * Evaluates curves and gradients by finding the two keys around `x` and blending between them;
 * keys must be sorted by ascending `x`.
 */
#include "engine/math/Curve.h"

#include <algorithm>

float Curve::At(float x) const {
    // Finds the first key beyond `x`. As `from.x` <= `x` < `to->x`, the width below is never 0,
    // even where two keys share an `x`; the later one then counts.
    const auto to = std::ranges::upper_bound(keys, x, {}, &Key::x);
    if (to == keys.begin())
        return keys.empty() ? 0 : to->y;
    const Key& from = to[-1];
    if (to == keys.end())
        return from.y;

    const float width = to->x - from.x;
    const float t = (x - from.x) / width;
    const float rise = to->y - from.y;
    // A cubic, written as the straight line and what each slope adds to it.
    const float bendOut = from.slopeOut ? *from.slopeOut * width - rise : 0;
    const float bendIn = to->slopeIn ? *to->slopeIn * width - rise : 0;
    // From (0, 0) to (1, 1) with both slopes 0, each bend is -1, and t = 0.25 gives 0.25 + 0.1875
    // * (-0.75 + 0.25) = 0.15625.
    return from.y + rise * t + t * (1 - t) * (bendOut * (1 - t) - bendIn * t);
}

Color Gradient::At(float x) const {
    const auto to = std::ranges::upper_bound(keys, x, {}, &Key::x);
    if (to == keys.begin())
        return keys.empty() ? Color::white : to->color;
    const Key& from = to[-1];
    return to == keys.end() ? from.color : Lerp(from.color, to->color, InverseLerp(from.x, to->x, x));
}
