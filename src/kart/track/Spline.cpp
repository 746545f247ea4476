/*
 * Evaluates Bézier curves as sums of their control points, with weights that add up to 1.
 */
#include "kart/track/Spline.h"

namespace {

constexpr float directionStep = 0.001f;

} // namespace

Vec3 QuadraticSpline::GetPoint(float t) const {
    t = Clamp01(t);
    const float u = 1 - t;
    return p0 * (u * u) + p1 * (2 * u * t) + p2 * (t * t);
}

Vec3 QuadraticSpline::GetDirection(float t) const {
    // Stepping back first keeps the whole step inside the curve: at `t` = 1 it runs from 0.999 to
    // 1.
    const float before = Clamp01(Clamp01(t) - directionStep);
    return Normalise(GetPoint(before + directionStep) - GetPoint(before));
}

Vec3 CubicSpline::GetPoint(float t) const {
    t = Clamp01(t);
    const float u = 1 - t;
    return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}
