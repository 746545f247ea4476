/*
 * Cuts boxes into triangles and tests which triangles lie over each other or reach into a flat
 * box. The flat tests rest on the sign of Cross2D, which tells the side of a line that a point is
 * on. Both area tests first look for crossing edges and then for a corner inside the other shape,
 * since a shape that holds another crosses none of its edges. TriangleOverlaps flattens its
 * triangles onto the lower one's plane, whereas TriangleRectIntersect simply drops the height.
 * Nothing here keeps state.
 */
#include "kart/track/ExtraMath.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "kart/physics/SurfaceData.h"

#include <algorithm>

namespace OptimizedRaycast::ExtraMath {
namespace {

/// Ground that lies higher over other ground than this is a bridge: no probe reaches both.
constexpr float greatestOverlapDistance = 6;

// A corner's octal digit tells its side: 4 for +x, 2 for +y, 1 for +z. Stored trees depend on this order.
constexpr int boxTriangles[12][3] = {{3, 1, 5}, {7, 3, 5}, {3, 2, 1}, {2, 0, 1}, {2, 4, 0}, {6, 4, 2},
                                     {7, 5, 6}, {4, 6, 5}, {3, 7, 2}, {6, 2, 7}, {1, 0, 5}, {4, 5, 0}};

std::array<Vec3, 3> Corners(const Triangle& triangle) {
    return {triangle.a, triangle.b, triangle.c};
}

bool HaveOppositeSigns(float a, float b) {
    return a * b < 0;
}

} // namespace

std::vector<Triangle> GetTriangles(const BoxCollider& box) {
    // Corner 5 is 4 + 1, so it lies at +x, -y, +z: half the size away from the centre on each
    // axis, before the box's transform applies.
    const auto corner = [&](int sides) {
        const Vec3 share{sides & 4 ? 0.5f : -0.5f, sides & 2 ? 0.5f : -0.5f, sides & 1 ? 0.5f : -0.5f};
        return box.transform->ToWorld(box.Center() + Scale(box.Size(), share));
    };
    std::vector<Triangle> triangles;
    for (const auto& [a, b, c] : boxTriangles)
        triangles.emplace_back(corner(a), corner(b), corner(c)).surfaceData = box.Get<SurfaceData>();
    return triangles;
}

bool TriangleOverlaps(const Triangle& lower, const Triangle& upper) {
    const auto [lowest, highest] = std::minmax(
        {lower.p.SignedDistance(upper.a), lower.p.SignedDistance(upper.b), lower.p.SignedDistance(upper.c)});
    // Heights of 5, 7 and 8 over the lower plane still count, as the lowest is within 6. Heights
    // of 7, 8 and 9 make a bridge, and a triangle wholly below the plane isn't the upper one.
    if (highest < 0 || lowest > greatestOverlapDistance)
        return false;
    // A shared corner marks neighbours in one surface, which would otherwise pass as overlapping
    // where they fold.
    const std::array<Vec3, 3> lowerCorners = Corners(lower);
    if (std::ranges::find_first_of(lowerCorners, Corners(upper), [](Vec3 a, Vec3 b) { return a == b; }) !=
        lowerCorners.end())
        return false;

    // An edge gives an axis wherever the triangle lies, also with a corner at the world's origin.
    const Vec3 xAxis = Normalise(lower.b - lower.a);
    const Vec3 zAxis = Cross(lower.p.n, xAxis);
    // Both triangles need the same axes and origin, or their flat corners could not be compared.
    const auto flattened = [&](const Triangle& triangle) {
        Triangle2D flat;
        std::ranges::transform(Corners(triangle), flat.begin(),
                               [&](Vec3 corner) { return ProjectOnPlane(corner, xAxis, zAxis, lower.a); });
        return flat;
    };
    return TriangleTriangleIntersect2D(flattened(lower), flattened(upper));
}

// The sign is the reverse of the usual cross product: (1, 0) and (0, 1) give -1. Signed2DTriArea
// makes up for it by the order of its arguments.
float Cross2D(Vec2 a, Vec2 b) {
    return a.y * b.x - a.x * b.y;
}

float Signed2DTriArea(Vec2 a, Vec2 b, Vec2 c) {
    return Cross2D(b - c, a - c);
}

bool PointInTriangle(Vec2 point, const Triangle2D& triangle) {
    // Only equal sides matter, not which side, so corners may run either way round.
    const auto side = [&](Vec2 from, Vec2 to) { return Sign(Cross2D(point - from, to - from)); };
    const auto [a, b, c] = triangle;
    return side(a, b) == side(b, c) && side(b, c) == side(c, a);
}

// Both halves are needed. From (0, 0) to (1, 0) and from (2, -1) to (2, 1), the second segment
// crosses the first one's line, but only beyond its end.
bool Test2DSegmentSegment(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    return HaveOppositeSigns(Signed2DTriArea(a, b, c), Signed2DTriArea(a, b, d)) &&
           HaveOppositeSigns(Signed2DTriArea(c, d, a), Signed2DTriArea(c, d, b));
}

bool SegmentRectIntersection2D(Vec2 start, Vec2 end, const QuadtreeBoundingBox& box) {
    // What passes through crosses two edges, so one of the four need not be asked.
    return box.Contains(start) || box.Contains(end) ||
           Test2DSegmentSegment(start, end, box.TopLeft(), box.TopRight()) ||
           Test2DSegmentSegment(start, end, box.TopLeft(), box.BottomLeft()) ||
           Test2DSegmentSegment(start, end, box.BottomLeft(), box.BottomRight());
}

bool TriangleRectIntersect(const Triangle& triangle, const QuadtreeBoundingBox& box, float padding) {
    const QuadtreeBoundingBox grown = box.Grown(padding);
    const Vec2 a = triangle.a.XZ(), b = triangle.b.XZ(), c = triangle.c.XZ();
    // Needed for a box that lies wholly inside a large triangle, where no edge comes near it.
    const std::array corners{grown.TopRight(), grown.TopLeft(), grown.BottomLeft(), grown.BottomRight()};
    return SegmentRectIntersection2D(a, b, grown) || SegmentRectIntersection2D(a, c, grown) ||
           SegmentRectIntersection2D(b, c, grown) ||
           std::ranges::any_of(corners, [&](Vec2 corner) { return PointInTriangle(corner, {a, b, c}); });
}

bool BoundingBoxOverlap(const QuadtreeBoundingBox& inner, const QuadtreeBoundingBox& outer, float shrinkAmount) {
    const QuadtreeBoundingBox shrunk = inner.Grown(-shrinkAmount);
    return outer.Contains(shrunk.BottomLeft()) && outer.Contains(shrunk.TopRight());
}

// Height over the plane drops out, as both axes lie in it. Lengths survive only if the axes have
// length 1.
Vec2 ProjectOnPlane(Vec3 point, Vec3 xAxis, Vec3 zAxis, Vec3 planeOrigin) {
    return {Dot(xAxis, point - planeOrigin), Dot(zAxis, point - planeOrigin)};
}

bool TriangleTriangleIntersect2D(const Triangle2D& first, const Triangle2D& second) {
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j)
            if (Test2DSegmentSegment(first[i], first[(i + 1) % 3], second[j], second[(j + 1) % 3]))
                return true;
    // With no edges crossing, one triangle holds the other whole or they are apart, so one corner
    // of each is enough.
    return PointInTriangle(first[0], second) || PointInTriangle(second[0], first);
}

} // namespace OptimizedRaycast::ExtraMath
