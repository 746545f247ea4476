#pragma once

#include "kart/track/QuadtreeBoundingBox.h"
#include "kart/track/Triangle.h"

#include <array>
#include <vector>

class BoxCollider;

/// The geometry that collision trees are built with. Triangles meet boxes as seen from above.
namespace OptimizedRaycast::ExtraMath {

using Triangle2D = std::array<Vec2, 3>;

/// Twelve, in world space, facing outwards.
std::vector<Triangle> GetTriangles(const BoxCollider& box);

/// Whether `upper` lies over `lower`, near enough for one probe to meet both. Neighbours don't.
bool TriangleOverlaps(const Triangle& lower, const Triangle& upper);

float Cross2D(Vec2 a, Vec2 b);
/// Twice the area, positive for corners that run anticlockwise.
float Signed2DTriArea(Vec2 a, Vec2 b, Vec2 c);
bool PointInTriangle(Vec2 point, const Triangle2D& triangle);
/// Whether a–b crosses c–d. Segments that only touch, or lie on one line, don't.
bool Test2DSegmentSegment(Vec2 a, Vec2 b, Vec2 c, Vec2 d);
bool SegmentRectIntersection2D(Vec2 start, Vec2 end, const QuadtreeBoundingBox& box);
bool TriangleRectIntersect(const Triangle& triangle, const QuadtreeBoundingBox& box, float padding);
/// Whether `inner`, shrunk on every side, lies wholly within `outer`.
bool BoundingBoxOverlap(const QuadtreeBoundingBox& inner, const QuadtreeBoundingBox& outer, float shrinkAmount);
Vec2 ProjectOnPlane(Vec3 point, Vec3 xAxis, Vec3 zAxis, Vec3 planeOrigin);
bool TriangleTriangleIntersect2D(const Triangle2D& first, const Triangle2D& second);

} // namespace OptimizedRaycast::ExtraMath
