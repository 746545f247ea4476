/*
 * Geometry tests on single triangles, used to pick, cull and re-form the surface under a decal.
 * The 3D tests work on corners in any space, while the 2D ones expect points already flattened
 * into a plane.
 */
#include "presentation/decals/DecalMath.h"

#include <algorithm>

namespace MeshDecals {
namespace {

/// Positive when `point` lies to the left of the way from `a` to `b`.
float SideOf(Vec2 point, Vec2 a, Vec2 b) {
    return (point.y - a.y) * (b.x - a.x) - (point.x - a.x) * (b.y - a.y);
}

/// For a box round the origin that reaches 1 along each axis.
bool Separates(Vec3 axis, const TriangleCorners& corners) {
    // A zero axis, from an edge parallel to a box axis, gives 0 on both sides of the comparisons
    // and so separates nothing.
    const auto [least, most] = std::minmax({Dot(axis, corners[0]), Dot(axis, corners[1]), Dot(axis, corners[2])});
    const float reach = Dot(Abs(axis), Vec3::one);
    return least > reach || most < -reach;
}

} // namespace

Vec3 AreaNormal(const TriangleCorners& corners) {
    return Cross(corners[1] - corners[0], corners[2] - corners[0]);
}

bool IsTriangleDegenerate(const TriangleCorners& corners) {
    constexpr float slack = 1e-6f;
    const auto& [a, b, c] = corners;
    const float ab = Distance(a, b), bc = Distance(b, c), ca = Distance(c, a);
    return ab + bc <= ca + slack || bc + ca <= ab + slack || ab + ca <= bc + slack;
}

// Tries the thirteen axes that can part a box and a triangle: three of the box, nine from crossing
// those with the edges, and the triangle's normal. Moving the box's centre to the origin first is
// what `Separates` relies on.
bool TriangleAABBIntersection(TriangleCorners corners, const Matrix& toBox) {
    for (Vec3& corner : corners)
        corner = toBox.Point(corner) - projectionBox.Centre();
    for (const Vec3 boxAxis : {Vec3::right, Vec3::up, Vec3::forward}) {
        if (Separates(boxAxis, corners))
            return false;
        for (std::size_t edge = 0; edge < 3; ++edge)
            if (Separates(Cross(boxAxis, corners[(edge + 1) % 3] - corners[edge]), corners))
                return false;
    }
    return !Separates(AreaNormal(corners), corners);
}

bool IsTriangleClockwise(Vec2 a, Vec2 b, Vec2 c) {
    // For (0, 0), (0, 1), (1, 0) the side is -1, so they run clockwise.
    return SideOf(c, a, b) < 0;
}

bool PointInTriangle(Vec2 point, Vec2 a, Vec2 b, Vec2 c) {
    const float side = Sign(SideOf(point, a, b));
    return Sign(SideOf(point, b, c)) == side && Sign(SideOf(point, c, a)) == side;
}

} // namespace MeshDecals
