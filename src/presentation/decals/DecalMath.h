#pragma once

#include "engine/math/Matrix.h"
#include "engine/math/Shapes.h"

#include <array>

namespace MeshDecals {

using TriangleCorners = std::array<Vec3, 3>;

/// A projector's box in its own space.
inline constexpr Box projectionBox{{-1, -1, 0}, {1, 1, 2}};

/// Towards its front, and twice as long as its area is large.
Vec3 AreaNormal(const TriangleCorners& corners);
bool IsTriangleDegenerate(const TriangleCorners& corners);
/// Whether it meets `projectionBox` after `toBox` has moved it. Touching counts.
bool TriangleAABBIntersection(TriangleCorners corners, const Matrix& toBox);

bool IsTriangleClockwise(Vec2 a, Vec2 b, Vec2 c);
bool PointInTriangle(Vec2 point, Vec2 a, Vec2 b, Vec2 c);

} // namespace MeshDecals
