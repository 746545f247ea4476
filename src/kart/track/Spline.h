#pragma once

#include "engine/math/Vectors.h"

/// A Bézier curve from `p0` to `p2`, pulled towards `p1`: the flight of something thrown. `t` is clamped to 0..1.
class QuadraticSpline {
public:
    Vec3 p0, p1, p2;

    QuadraticSpline(Vec3 p0, Vec3 p1, Vec3 p2) : p0(p0), p1(p1), p2(p2) {}
    virtual ~QuadraticSpline() = default;

    virtual Vec3 GetPoint(float t) const;
    /// Of length 1.
    Vec3 GetDirection(float t) const;
};

/// A Bézier curve from `p0` to `p3`, pulled towards `p1` and `p2`.
class CubicSpline final : public QuadraticSpline {
public:
    Vec3 p3;

    CubicSpline(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3) : QuadraticSpline(p0, p1, p2), p3(p3) {}

    Vec3 GetPoint(float t) const override;
};
