#pragma once

#include "engine/math/Shapes.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

class Mesh;

/// A mesh's triangles, sorted into pieces that lie close together, so that cameras and projected shadows can skip
/// most of a large mesh. Triangles that name a missing vertex are left out.
class MeshPieces {
public:
    using Corners = std::array<std::uint32_t, 3>;

    struct Piece {
        Box bounds;
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };

    explicit MeshPieces(const Mesh& mesh);

    std::span<const std::uint32_t> Indices() const { return indices; }
    std::span<const std::vector<Piece>> SubMeshes() const { return subMeshes; }

    /// Calls `visit(subMesh, corners)` for each triangle whose bounds meet `box`. `positions` are the mesh's.
    template<class F>
    void VisitNear(const Box& box, std::span<const Vec3> positions, F&& visit) const;

private:
    struct Triangle;

    void Cut(const Mesh& mesh, std::span<Triangle> triangles);

    std::vector<std::uint32_t> indices;
    std::vector<std::vector<Piece>> subMeshes;
};

template<class F>
void MeshPieces::VisitNear(const Box& box, std::span<const Vec3> positions, F&& visit) const {
    for (std::size_t subMesh = 0; subMesh < subMeshes.size(); ++subMesh) {
        for (const Piece& piece : subMeshes[subMesh]) {
            if (!piece.bounds.Meets(box))
                continue;
            for (std::size_t i = piece.first; i < piece.first + piece.count; i += 3) {
                const Corners corners{indices[i], indices[i + 1], indices[i + 2]};
                const Vec3 a = positions[corners[0]], b = positions[corners[1]], c = positions[corners[2]];
                if (Box{Min(a, Min(b, c)), Max(a, Max(b, c))}.Meets(box))
                    visit(subMesh, corners);
            }
        }
    }
}
