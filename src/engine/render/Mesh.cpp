/*
 * Merges mesh parts into one mesh and keeps two things derived from a mesh: its pieces and its
 * copy on the graphics card. Merge adds one part at a time, first its vertices with their
 * channels, then its triangles with new indices. Pieces and OnGpu build their results when first
 * asked, and MarkChanged drops both, so it must follow each edit.
 */
#include "engine/render/Mesh.h"

#include "engine/models/ModelParts.h"
#include "engine/render/GpuMesh.h"
#include "engine/render/MeshPieces.h"

#include <algorithm>
#include <stdexcept>

namespace {

/// The vertices of one part, on their way into the merged mesh.
struct Taken {
    std::vector<std::uint32_t> vertices;
    // The number of merged vertices before this part, taken before its positions are added.
    std::size_t first = 0;

    /// A channel that only some of the parts have is filled up with `absent` for the others.
    template<class T, class Change = std::identity>
    void Append(Mesh::Channel<T>& to, const Mesh::Channel<T>& from, T absent = {}, Change change = {}) const {
        if (from) {
            // Earlier parts lacked this channel. If they brought 4 vertices and this part brings
            // 3, 4 absent values go in first and the channel ends with 7, one for each position.
            if (!to)
                to.emplace(first, absent);
            for (const std::uint32_t vertex : vertices)
                to->push_back(vertex < from->size() ? change((*from)[vertex]) : absent);
        } else if (to) {
            to->resize(first + vertices.size(), absent);
        }
    }
};

void AppendVertices(Mesh& to, const Mesh& from, const Taken& taken, const Matrix& matrix) {
    // The inverse transpose keeps normals at right angles to the surface when the scale is uneven.
    // Tangents lie in the surface and take the matrix itself.
    const Matrix forNormals = Transpose(Inverse(matrix));
    for (const std::uint32_t vertex : taken.vertices)
        to.positions.push_back(matrix.Point(from.positions.at(vertex)));
    taken.Append(to.normals, from.normals, Vec3::up, [&](Vec3 n) { return Normalise(forNormals.Direction(n)); });
    taken.Append(to.tangents, from.tangents, Vec4{}, [&](Vec4 tangent) {
        const Vec3 turned = Normalise(matrix.Direction(tangent.XYZ()));
        return Vec4{turned.x, turned.y, turned.z, tangent.w};
    });
    for (std::size_t set = 0; set < to.uvs.size(); ++set)
        taken.Append(to.uvs[set], from.uvs[set]);
    taken.Append(to.colors, from.colors);
    taken.Append(to.weights, from.weights);
}

void AppendPart(Mesh& merged, const MeshPart& part, const Matrix& matrix) {
    const std::vector<std::uint32_t>& indices = part.mesh->triangles.at(part.subMesh);
    Taken taken{indices, merged.positions.size()};
    // Sorted and without duplicates, the list also serves as the table for new indices. Indices 7,
    // 3, 9, 9, 3, 5 give 3, 5, 7, 9; with first at 10, old index 7 is in place 2 and becomes 12.
    std::ranges::sort(taken.vertices);
    taken.vertices.erase(std::ranges::unique(taken.vertices).begin(), taken.vertices.end());
    AppendVertices(merged, *part.mesh, taken, matrix);

    const auto renumbered = [&](std::uint32_t index) {
        const auto place = std::ranges::lower_bound(taken.vertices, index) - taken.vertices.begin();
        return static_cast<std::uint32_t>(taken.first + place);
    };
    // Mirroring reverses the way corners run, which would show the wrong side. The order 0, 2, 1
    // turns it back.
    const int second = matrix.IsMirroring() ? 2 : 1;
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3)
        for (const int corner : {0, second, 3 - second})
            merged.triangles.back().push_back(renumbered(indices[i + corner]));
}

} // namespace

Ref<Mesh> Mesh::Import(const std::string& path) {
    const std::optional<ModelPart> part = ModelPart::Parse(path);
    if (!part)
        throw std::runtime_error("a mesh is named like \"Models/Kart.glb#Body\"");
    return ImportMesh(*part->File(), part->name);
}

Ref<Mesh> Mesh::Merge(std::span<const MeshPart> parts, bool oneSubMesh, bool applyMatrices) {
    Ref<Mesh> merged = MakeLinked<Mesh>();
    for (const MeshPart& part : parts) {
        // With oneSubMesh only the first part opens a list, and the others append to it.
        if (merged->triangles.empty() || !oneSubMesh)
            merged->triangles.emplace_back();
        AppendPart(*merged, part, applyMatrices ? part.matrix : Matrix{});
    }
    merged->RecalculateBounds();
    return merged;
}

void Mesh::RecalculateBounds() {
    // Starts at a real position, because an empty box could draw the origin into the bounds.
    bounds = positions.empty() ? Box{} : Box{positions[0], positions[0]};
    for (const Vec3 position : positions)
        bounds.Include(position);
    MarkChanged();
}

// References got earlier from Pieces or OnGpu may dangle after this, so fetch them anew.
void Mesh::MarkChanged() {
    pieces.reset();
    onGpu.reset();
}

const MeshPieces& Mesh::Pieces() const {
    if (!pieces)
        pieces = std::make_shared<MeshPieces>(*this);
    return *pieces;
}

const GpuMesh& Mesh::OnGpu() const {
    // A stored mesh reads as empty once its context is gone, and is then made again from the data
    // here.
    if (!onGpu || !onGpu->IsStored())
        onGpu = std::make_shared<GpuMesh>(*this);
    return *onGpu;
}
