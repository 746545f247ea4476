/*
 * Cuts a single sub-mesh out of a mesh, and works out where one transform lies within another. The
 * cut renumbers the vertices that the triangles use, then copies each vertex channel in that new
 * order, so that all channels still match.
 */
#include "presentation/meshes/MeshExtension.h"

#include "engine/render/Mesh.h"
#include "engine/scene/Transform.h"

#include <unordered_map>

namespace {

template<class T>
std::vector<T> Picked(const std::vector<T>& values, std::span<const std::uint32_t> vertices) {
    std::vector<T> picked;
    for (const std::uint32_t vertex : vertices)
        picked.push_back(values.at(vertex));
    return picked;
}

// A missing or empty channel stays missing in the part, as there would be no values to pick from.
template<class T>
Mesh::Channel<T> Picked(const Mesh::Channel<T>& channel, std::span<const std::uint32_t> vertices) {
    return channel && !channel->empty() ? std::optional(Picked(*channel, vertices)) : std::nullopt;
}

} // namespace

Ref<Mesh> MeshExtension::GetSubmesh(const Mesh& mesh, int index) {
    if (index < 0 || index >= std::ssize(mesh.triangles))
        return {};
    const Ref<Mesh> part = MakeLinked<Mesh>();
    std::vector<std::uint32_t>& corners = part->triangles.emplace_back();
    std::vector<std::uint32_t> used;
    std::unordered_map<std::uint32_t, std::uint32_t> newNumbers;
    for (const std::uint32_t vertex : mesh.triangles[index]) {
        // The size of `used` is the next free number, and `emplace` keeps the old one for a vertex
        // met before. Corners 7, 3, 9, 9, 3, 5 become 0, 1, 2, 2, 1, 3, with `used` as 7, 3, 9, 5.
        const auto [entry, isNew] = newNumbers.emplace(vertex, used.size());
        if (isNew)
            used.push_back(vertex);
        corners.push_back(entry->second);
    }

    part->positions = Picked(mesh.positions, used);
    part->normals = Picked(mesh.normals, used);
    part->tangents = Picked(mesh.tangents, used);
    part->colors = Picked(mesh.colors, used);
    part->weights = Picked(mesh.weights, used);
    for (std::size_t set = 0; set < mesh.uvs.size(); ++set)
        part->uvs[set] = Picked(mesh.uvs[set], used);
    part->RecalculateBounds();
    return part;
}

Matrix MeshExtension::PlacementIn(const Transform& part, const Transform& whole) {
    Matrix placement;
    // Each parent is multiplied on from the left, so a point passes through the part's own
    // placement first. If `part` is `whole`, the loop does not run; if `whole` is not above it,
    // the walk ends at the topmost transform.
    for (const Transform* each = &part; each && each != &whole; each = each->Parent())
        placement = Matrix::From(each->LocalPosition(), each->LocalRotation(), each->LocalScale()) * placement;
    return placement;
}
