#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vectors.h"

class SurfaceData;
struct Color;

namespace OptimizedRaycast {

/// The points q with Dot(n, q) = d.
struct Plane {
    Vec3 n;
    float d = 0;

    Plane() = default;
    Plane(Vec3 normal, float dist) : n(normal), d(dist) {}
    Plane(Vec3 normal, Vec3 pointOnPlane) : n(Normalise(normal)), d(Dot(n, pointOnPlane)) {}
    Plane(Vec3 a, Vec3 b, Vec3 c) : Plane(Cross(b - a, c - a), a) {}

    /// Positive in front, in units of the normal's length.
    float SignedDistance(Vec3 point) const { return Dot(n, point) - d; }
    Plane operator*(float factor) const { return {n * factor, d * factor}; }
};

/// A piece of the ground that wheels probe, in world space, with all that a ray needs worked out beforehand.
struct Triangle {
    Vec3 a, b, c;
    /// Without it a ray that hits this one need look no further.
    bool hasTrianglesOnTop = false;
    /// Road, which is tested first.
    bool highPriority = false;
    Ref<SurfaceData> surfaceData;
    /// Has a zero normal if the triangle has no area: nothing hits it then.
    Plane p;
    /// Scaled so that their distances are the barycentric weights of `a` and of `b`.
    Plane edgePlaneBC, edgePlaneCA;

    Triangle(Vec3 a, Vec3 b, Vec3 c);

    /// Edges count, with a hair to spare: else rounding lets a ray slip between two neighbours.
    bool Contains(Vec3 pointOnPlane) const {
        constexpr float least = -1e-4f;
        const float u = edgePlaneBC.SignedDistance(pointOnPlane);
        const float v = edgePlaneCA.SignedDistance(pointOnPlane);
        return u >= least && v >= least && 1 - u - v >= least;
    }

    void DrawTriangle(const Color& color) const;
};

} // namespace OptimizedRaycast
