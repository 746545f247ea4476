#pragma once

#include "engine/math/Quat.h"

/// A place on a spline. Between samples, direction and normal are blends and a little shorter than 1.
class MySplineResult {
public:
    MySplineResult() = default;
    MySplineResult(Vec3 position, Vec3 normal, Vec3 direction, float size, float percent)
        : position(position), direction(direction), normal(normal), size(size), percent(percent) {}

    Vec3 GetPosition() const { return position; }
    Vec3 GetDirection() const { return direction; }
    Vec3 GetNormal() const { return normal; }
    /// On a track: the width of the road.
    float GetSize() const { return size; }
    /// From 0 to 1 along the spline.
    float GetPercent() const { return percent; }
    Vec3 GetRight() const;
    Quat GetRotation() const;

private:
    Vec3 position, direction, normal;
    float size = 0, percent = 0;
};
