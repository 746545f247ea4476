#pragma once

#include "engine/base/Bytes.h"
#include "engine/math/Vectors.h"

#include <expected>
#include <optional>
#include <string>

namespace OptimizedRaycast {

/// Equal cells on the ground plane, as many along x as along z, counted row by row.
struct RaycastGrid {
    /// The corner with the least x and z.
    Vec3 rNodeStart;
    int rNodeCount = 0;
    float xSize = 1, ySize = 1;

    /// A point just beside the grid may be given a cell that it isn't over; its triangles are missed like any others.
    std::optional<std::size_t> CellUnder(Vec3 point) const;

    bool operator==(const RaycastGrid&) const = default;
};

/// A track's stored collision tree: for each cell of a grid, the ground triangles that may lie under it.
/// Its file is an NRBF stream, made by tools/collision_tree.
struct TriangleContainer {
    /// Of triangles and of nodes, whose indices are stored in 16 bits.
    static constexpr std::size_t capacity = 65536;

    /// For each triangle.
    std::vector<bool> hasTrianglesOnTop;
    /// The triangles of each node.
    std::vector<std::vector<std::uint16_t>> quadtreeNodes;
    /// The node of each cell.
    std::vector<std::uint16_t> raycastNodes;
    /// For each cell.
    std::vector<bool> nodeContainsMovingSurface;
    RaycastGrid grid;

    /// Refuses, with the reason, whatever isn't a whole tree in which every index is in range.
    static std::expected<TriangleContainer, std::string> Read(std::span<const std::uint8_t> bytes);
    Bytes Write() const;

    /// None outside the grid.
    std::span<const std::uint16_t> GetTriangleIndices(Vec3 start) const;
    /// Never: wheels know moving ground by the surface of the triangle that they hit.
    bool NodeHasDynamicSurfaces(Vec3 /*start*/) const { return false; }

    bool operator==(const TriangleContainer&) const = default;
};

} // namespace OptimizedRaycast
