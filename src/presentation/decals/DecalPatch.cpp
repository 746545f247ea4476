/*
 * Edits an indexed piece of surface: joining pieces, welding vertices, dropping unused ones and
 * clipping to a projector's box. Triangles refer to vertices by number, so each step that moves
 * vertices collects a table from old to new numbers and applies it at the end. Clipping only adds
 * vertices and leaves the ones it no longer needs for `RemoveUnusedVertices`.
 */
#include "presentation/decals/DecalPatch.h"

#include <algorithm>
#include <utility>

namespace MeshDecals {

TriangleCorners Patch::Corners(const Triangle& triangle) const {
    return {vertices[triangle[0]].position, vertices[triangle[1]].position, vertices[triangle[2]].position};
}

void Patch::Append(const Patch& other) {
    // Taken before the insertion: with 4 vertices present, the other patch's triangle {0, 1, 2}
    // becomes {4, 5, 6}.
    const auto first = static_cast<std::uint32_t>(vertices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    for (const auto& [a, b, c] : other.triangles)
        triangles.push_back({first + a, first + b, first + c});
}

void Patch::Renumber(const std::vector<std::uint32_t>& newNumbers) {
    for (Triangle& triangle : triangles)
        for (std::uint32_t& corner : triangle)
            corner = newNumbers[corner];
}

void Patch::RemoveUnusedVertices() {
    constexpr std::uint32_t unused = ~0u;
    const std::vector<Vertex> all = std::exchange(vertices, {});
    // Vertices that no triangle uses keep this mark, which `Renumber` therefore never looks up.
    std::vector newNumbers(all.size(), unused);
    for (const Triangle& triangle : triangles) {
        for (const std::uint32_t corner : triangle) {
            if (newNumbers[corner] != unused)
                continue;
            newNumbers[corner] = static_cast<std::uint32_t>(vertices.size());
            vertices.push_back(all[corner]);
        }
    }
    Renumber(newNumbers);
}

void Patch::MergeCloseVertices(float squaredDistance, float degrees) {
    std::vector<std::uint32_t> newNumbers;
    for (const Vertex& vertex : std::exchange(vertices, {})) {
        const auto twin = std::ranges::find_if(vertices, [&](const Vertex& kept) {
            return SquaredDistance(kept.position, vertex.position) < squaredDistance &&
                   Angle(kept.normal, vertex.normal) < degrees;
        });
        // Without a twin this is the current size, which is the number the vertex gets when it is
        // added below. If the third of three vertices matches the first, the table reads 0, 1, 0.
        newNumbers.push_back(static_cast<std::uint32_t>(twin - vertices.begin()));
        if (twin == vertices.end())
            vertices.push_back(vertex);
    }
    Renumber(newNumbers);
}

void Patch::ClipTriangles(const Matrix& decalToWorld) {
    // Each face clips what the one before it has left. The box's centre plus one step outwards is
    // the middle of a face: for forward, (0, 0, 1) becomes (0, 0, 2).
    for (const Vec3 outwards : {Vec3::up, Vec3::down, Vec3::right, Vec3::left, Vec3::forward, Vec3::back}) {
        const Plane face =
            Plane::Through(decalToWorld.Point(projectionBox.Centre() + outwards), decalToWorld.Direction(outwards));
        for (const Triangle& triangle : std::exchange(triangles, {}))
            ScissorTriangle(triangle, face);
    }
}

// Adds what lies behind the plane. A corner on the plane is inside and cuts no edge, or its triangle would collapse.
void Patch::ScissorTriangle(const Triangle& triangle, const Plane& plane) {
    // Four places suffice: one corner outside leaves two corners and two cuts, two outside leave
    // one corner and two cuts.
    std::array<std::uint32_t, 4> outline;
    std::size_t count = 0;
    for (std::size_t edge = 0; edge < 3; ++edge) {
        const Vertex from = vertices[triangle[edge]], to = vertices[triangle[(edge + 1) % 3]];
        const float fromHeight = plane.Distance(from.position), toHeight = plane.Distance(to.position);
        if (fromHeight <= 0)
            outline[count++] = triangle[edge];
        if (Sign(fromHeight) != Sign(toHeight) && fromHeight != 0 && toHeight != 0) {
            outline[count++] = static_cast<std::uint32_t>(vertices.size());
            // Heights of 3 and -1 cut at 3 / 4 of the way. Neighbours that share the edge each add
            // their own vertex here.
            vertices.push_back({Lerp(from.position, to.position, fromHeight / (fromHeight - toHeight)),
                                fromHeight > 0 ? from.normal : to.normal});
        }
    }
    // The outline is convex, so a fan from its first corner fills it; fewer than three corners add
    // nothing.
    for (std::size_t corner = 2; corner < count; ++corner)
        triangles.push_back({outline[0], outline[corner - 1], outline[corner]});
}

} // namespace MeshDecals
