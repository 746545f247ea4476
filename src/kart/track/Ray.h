#pragma once

#include "engine/math/Vectors.h"

namespace OptimizedRaycast {

/// A segment by start, direction and length, with its shadow on the ground plane.
struct Ray {
    Vec3 start, direction;
    float distance;
    Vec3 end = start + direction * distance;
    Vec2 start2D = start.XZ(), end2D = end.XZ();

    Ray(Vec3 start, Vec3 direction, float distance)
        : start(start), direction(Normalise(direction)), distance(distance) {}
};

} // namespace OptimizedRaycast
