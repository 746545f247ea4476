#include "kart/track/Triangle.h"

#include "engine/render/Debug.h"

namespace OptimizedRaycast {
namespace {

/// Stands on the edge from `from` to `to`, and is 1 away from the opposite corner.
Plane EdgePlane(Vec3 faceNormal, Vec3 from, Vec3 to, Vec3 opposite) {
    const Plane plane(Cross(faceNormal, to - from), from);
    return plane * (1 / plane.SignedDistance(opposite));
}

} // namespace

Triangle::Triangle(Vec3 a, Vec3 b, Vec3 c) : a(a), b(b), c(c), p(a, b, c) {
    const Vec3 normal = Cross(b - a, c - a);
    edgePlaneBC = EdgePlane(normal, b, c, a);
    edgePlaneCA = EdgePlane(normal, c, a, b);
}

void Triangle::DrawTriangle(const Color& color) const {
    Debug::Line(a, b, color);
    Debug::Line(b, c, color);
    Debug::Line(a, c, color);
}

} // namespace OptimizedRaycast
