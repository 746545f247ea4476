/*
 * Splits each sub-mesh into pieces by halving its triangles along the longest axis until they are
 * few or close together. The constructor filters the triangles and opens the sub-mesh's entry,
 * which Cut needs because it appends to the last one. All pieces share one index list, and each
 * marks its range there.
 */
#include "engine/render/MeshPieces.h"

#include "engine/render/Mesh.h"

#include <algorithm>

namespace {

constexpr std::size_t mostTriangles = 256;
/// Things as small as a kart are seen whole or not at all.
constexpr float leastSideToCut = 6;

int LongestAxis(Vec3 size) {
    return size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
}

} // namespace

struct MeshPieces::Triangle {
    // Points into the mesh's own index list, so it is good only while the constructor runs.
    const std::uint32_t* corners;
    Vec3 centre;
};

MeshPieces::MeshPieces(const Mesh& mesh) {
    for (const std::vector<std::uint32_t>& subMesh : mesh.triangles) {
        std::vector<Triangle> triangles;
        for (std::size_t i = 0; i + 2 < subMesh.size(); i += 3) {
            const std::uint32_t* corners = &subMesh[i];
            if (std::max({corners[0], corners[1], corners[2]}) >= mesh.positions.size())
                continue;
            const Vec3 sum = mesh.positions[corners[0]] + mesh.positions[corners[1]] + mesh.positions[corners[2]];
            // One infinite or NaN centre would spoil the box and the middle for the whole
            // sub-mesh.
            if (IsFinite(sum))
                triangles.push_back({corners, sum / 3});
        }
        // Added even when no triangle is left, so that sub-mesh numbers match the mesh's.
        subMeshes.emplace_back();
        if (!triangles.empty())
            Cut(mesh, triangles);
    }
}

void MeshPieces::Cut(const Mesh& mesh, std::span<Triangle> triangles) {
    Box centres{triangles[0].centre, triangles[0].centre};
    for (const Triangle& triangle : triangles)
        centres.Include(triangle.centre);

    const int axis = LongestAxis(centres.Size());
    // Both must hold: 600 triangles whose centres span 5 stay whole, and spanning 8 they are cut.
    // The span also puts a centre on each side of the middle, so neither half is empty and
    // triangles[0] exists.
    if (triangles.size() > mostTriangles && centres.Size()[axis] > leastSideToCut) {
        // Stable, because neighbours in the list share vertices, which are then shaded only once.
        const float middle = centres.Centre()[axis];
        const auto upper =
            std::ranges::stable_partition(triangles, [&](const Triangle& each) { return each.centre[axis] < middle; });
        Cut(mesh, triangles.first(triangles.size() - upper.size()));
        Cut(mesh, triangles.last(upper.size()));
        return;
    }

    // Begins with the box of the centres, which lie inside their triangles, and grows to hold the
    // corners. Pieces of one sub-mesh may therefore overlap.
    Piece piece{centres, static_cast<std::uint32_t>(indices.size()), static_cast<std::uint32_t>(triangles.size() * 3)};
    for (const Triangle& triangle : triangles) {
        for (const std::uint32_t corner : std::span(triangle.corners, 3)) {
            indices.push_back(corner);
            piece.bounds.Include(mesh.positions[corner]);
        }
    }
    subMeshes.back().push_back(piece);
}
