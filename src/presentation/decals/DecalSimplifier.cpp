/*
 * Thins out a patch by removing vertices that its shape doesn't need. For each vertex it takes the
 * fan of triangles round it, checks that the fan is flat and its border straight, and fills the
 * hole again from the surrounding vertices alone. Triangles count as joined only if they share
 * vertex numbers, so unwelded seams behave like borders. Removed vertices stay in the patch's
 * list, which keeps all numbers valid until the caller drops them.
 */
#include "presentation/decals/DecalSimplifier.h"

#include "presentation/decals/DecalPatch.h"

#include <algorithm>
#include <optional>

namespace MeshDecals {
namespace {

using Triangles = std::vector<Patch::Triangle>;

/// The vertices round one vertex, in the order of its triangles' corners.
struct Rim {
    std::vector<std::uint32_t> vertices;
    bool isClosed = false;
};

// Unit normals are summed so that large triangles don't outweigh small ones. One triangle that
// leans too far from the sum is enough to give nothing.
std::optional<Vec3> CommonNormal(const Patch& patch, const Triangles& fan, float degrees) {
    Vec3 sum;
    for (const Patch::Triangle& triangle : fan)
        sum += Normalise(AreaNormal(patch.Corners(triangle)));
    const auto leans = [&](const Patch::Triangle& each) {
        return Angle(AreaNormal(patch.Corners(each)), sum) > degrees;
    };
    return std::ranges::any_of(fan, leans) ? std::nullopt : std::optional(Normalise(sum));
}

/// Nothing where the triangles don't join to one fan.
std::optional<Rim> RimAround(std::uint32_t centre, Triangles fan) {
    // From here on each triangle's second and third corner are its edge of the rim.
    for (Patch::Triangle& triangle : fan)
        std::ranges::rotate(triangle, std::ranges::find(triangle, centre));
    // Rotating keeps the winding: round centre 7, {5, 7, 2} becomes {7, 2, 5}, with the rim edge
    // from 2 to 5.
    const auto begin = [](const Patch::Triangle& triangle) { return triangle[1]; };
    const auto end = [](const Patch::Triangle& triangle) { return triangle[2]; };
    // The triangle whose edge starts where no other ends, which is where an open rim has to begin.
    // If there is none, the rim is closed and may begin anywhere.
    const auto loose =
        std::ranges::find_if(fan, [&](const auto& each) { return !std::ranges::count(fan, begin(each), end); });

    Rim rim{.isClosed = loose == fan.end()};
    rim.vertices = {begin(rim.isClosed ? fan.front() : *loose)};
    while (!fan.empty()) {
        const auto next = std::ranges::find(fan, rim.vertices.back(), begin);
        // Triangles are left over but none continues the chain, as when two fans touch only at the
        // centre.
        if (next == fan.end())
            return std::nullopt;
        rim.vertices.push_back(end(*next));
        fan.erase(next);
    }
    // A closed walk ends where it began: edges 1 to 2, 2 to 3 and 3 to 1 give 1, 2, 3, 1, and the
    // last is dropped.
    if (rim.isClosed)
        rim.vertices.pop_back();
    return rim;
}

/// Whether the vertex lies inside the patch, or on a border that runs straight through it.
bool CheckVertexOpenEdges(const Patch& patch, std::uint32_t centre, const Rim& rim, float degrees) {
    const auto towards = [&](std::uint32_t end) {
        return patch.vertices[end].position - patch.vertices[centre].position;
    };
    // A straight border measures 180 degrees between its two ends as seen from the vertex.
    return rim.isClosed || Angle(towards(rim.vertices.front()), towards(rim.vertices.back())) > degrees;
}

/// Nothing if the polygon can't be filled whole.
std::optional<Triangles> TriangulateEarClipping(const Patch& patch, std::vector<std::uint32_t> polygon, Vec3 normal) {
    // Turns the normal to point back along z, so that front-facing triangles run clockwise in x
    // and y, as `isEar` expects.
    const Quat toFront = Inverse(FromTo(Vec3::back, normal));
    const auto flat = [&](std::uint32_t vertex) { return (toFront * patch.vertices[vertex].position).XY(); };
    const auto cornerAt = [&](std::size_t at) {
        // Adding the size before subtracting 1 keeps the unsigned index from wrapping: at 0 of 5
        // the previous corner is 4.
        return Patch::Triangle{polygon[(at + polygon.size() - 1) % polygon.size()], polygon[at],
                               polygon[(at + 1) % polygon.size()]};
    };
    const auto isEar = [&](const Patch::Triangle& corner) {
        const Vec2 a = flat(corner[0]), b = flat(corner[1]), c = flat(corner[2]);
        // An ear is a corner that bulges outwards and has no other vertex of the polygon inside
        // it.
        return IsTriangleClockwise(a, b, c) && std::ranges::none_of(polygon, [&](std::uint32_t other) {
                   return !std::ranges::count(corner, other) && PointInTriangle(flat(other), c, b, a);
               });
    };

    Triangles ears;
    // Each ear takes one vertex away, so n vertices give n - 2 triangles.
    while (polygon.size() >= 3) {
        std::size_t at = 0;
        while (!isEar(cornerAt(at)))
            if (++at == polygon.size())
                return std::nullopt;
        ears.push_back(cornerAt(at));
        polygon.erase(polygon.begin() + static_cast<std::ptrdiff_t>(at));
    }
    return ears;
}

} // namespace

void OptimizeMesh(Patch& patch, FlatnessLimits limits) {
    // Later vertices work on the triangles that earlier removals have put in.
    for (std::uint32_t vertex = 0; vertex < patch.vertices.size(); ++vertex) {
        const auto usesIt = [&](const Patch::Triangle& triangle) { return std::ranges::count(triangle, vertex) > 0; };
        Triangles fan;
        std::ranges::copy_if(patch.triangles, std::back_inserter(fan), usesIt);
        // With a single triangle the vertex is a corner of the outline, and removing it would lose
        // that triangle.
        if (fan.size() < 2)
            continue;
        const std::optional<Vec3> normal = CommonNormal(patch, fan, limits.normalAngle);
        const std::optional<Rim> rim = RimAround(vertex, fan);
        if (!normal || !rim || !CheckVertexOpenEdges(patch, vertex, *rim, limits.edgeAngle))
            continue;
        // The old fan goes only once a whole filling exists, so a failed attempt leaves the patch
        // unchanged. Six triangles round an inner vertex become four.
        if (const std::optional<Triangles> filling = TriangulateEarClipping(patch, rim->vertices, *normal)) {
            std::erase_if(patch.triangles, usesIt);
            patch.triangles.insert(patch.triangles.end(), filling->begin(), filling->end());
        }
    }
}

} // namespace MeshDecals
