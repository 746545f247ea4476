#pragma once

#include "engine/base/Function.h"
#include "kart/track/QuadtreeBoundingBox.h"
#include "kart/track/Triangle.h"
#include "kart/track/TriangleContainer.h"

#include <array>

namespace OptimizedRaycast {

struct TriangleQuadtreeNode {
    QuadtreeBoundingBox bounds;
    int level = 1;
    /// Road first. Only leaves hold any, unless a triangle lies outside the tree.
    std::vector<int> triangleIndices;
    bool hasDynamicSurfaces = false;
    bool hasChildren = false;
    std::array<int, 4> childIndices{};
};

/// Sorts a track's ground triangles into ever smaller rectangles. Tools make the stored collision tree with it;
/// no race does.
class TriangleQuadtree {
public:
    /// A node also lists the triangles this near to it, for probes that lean.
    static constexpr float padding = 1;

    std::vector<Triangle> triangles;
    /// In the order in which they were made, the root first.
    std::vector<TriangleQuadtreeNode> nodes;

    /// A node splits as soon as it holds `maxObjects` triangles, unless it is at `maxLevels`.
    TriangleQuadtree(std::vector<Triangle> triangleList, QuadtreeBoundingBox bounds, int maxObjects, int maxLevels);

    /// Lays a grid of cells as small as the smallest leaf over the tree, so that a look-up needs no descent.
    void CalculateRaycastNodes();
    /// Visits each ordered pair of triangles that share a leaf.
    void ProcessTriangles(const Function<void(Triangle&, Triangle&)>& visit);
    /// Flags the leaves that a moving surface reaches into.
    void CheckDynamicSurfaces(const QuadtreeBoundingBox& bounds);
    /// The triangles of the cell under `start`.
    std::span<const int> DoRaycast2(Vec3 start) const;
    void DrawBounds() const;

    /// Needs the grid. Fails if there are more triangles or nodes than the stored form can count.
    std::expected<TriangleContainer, std::string> ToContainer() const;

private:
    void Insert(int triangle, int node);
    bool InsertIntoChildren(int triangle, int node);
    void Split(int node);
    int LeafHolding(const QuadtreeBoundingBox& cell) const;

    int maxObjects, maxLevels;
    int depth = 1;
    RaycastGrid grid;
    /// The leaf that serves each cell.
    std::vector<int> raycastNodes;
};

/// The collision tree that a track with this ground is shipped with.
std::expected<TriangleContainer, std::string> BuildCollisionTree(std::vector<Triangle> ground);

} // namespace OptimizedRaycast
