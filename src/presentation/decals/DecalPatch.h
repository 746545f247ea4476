#pragma once

#include "presentation/decals/DecalMath.h"

#include <vector>

namespace MeshDecals {

/// A piece of a surface in the world, while a projector works on it.
struct Patch {
    struct Vertex {
        Vec3 position, normal;
    };
    using Triangle = std::array<std::uint32_t, 3>;

    TriangleCorners Corners(const Triangle& triangle) const;
    void Append(const Patch& other);
    /// The rest stand in the order in which they are first used.
    void RemoveUnusedVertices();
    void MergeCloseVertices(float squaredDistance, float degrees);
    /// Cuts away what lies outside a projector's box.
    void ClipTriangles(const Matrix& decalToWorld);

    std::vector<Vertex> vertices;
    std::vector<Triangle> triangles;

private:
    void ScissorTriangle(const Triangle& triangle, const Plane& plane);
    void Renumber(const std::vector<std::uint32_t>& newNumbers);
};

} // namespace MeshDecals
