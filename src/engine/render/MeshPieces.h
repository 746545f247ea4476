#pragma once

#include "engine/math/Shapes.h"

#include <cstdint>
#include <span>
#include <vector>

class Mesh;

/// A mesh's triangles, sorted into pieces that lie close together, so that cameras and projected shadows can skip
/// most of a large mesh. Triangles that name a missing vertex are left out.
class MeshPieces {
public:
    struct Piece {
        Box bounds;
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };

    explicit MeshPieces(const Mesh& mesh);

    std::span<const std::uint32_t> Indices() const { return indices; }
    std::span<const std::uint32_t> IndicesOf(const Piece& piece) const {
        return Indices().subspan(piece.first, piece.count);
    }
    std::span<const std::vector<Piece>> SubMeshes() const { return subMeshes; }

private:
    struct Triangle;

    void Cut(const Mesh& mesh, std::span<Triangle> triangles);

    std::vector<std::uint32_t> indices;
    std::vector<std::vector<Piece>> subMeshes;
};
