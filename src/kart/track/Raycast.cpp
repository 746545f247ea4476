/*
 * Answers short ray queries against the ground triangles of the loaded track. `InitRaycast`
 * gathers those triangles from the scenes, checks their number against the stored tree and only
 * then fills the two shared variables that the queries read. `DoRaycast` and `DoSweep` ask the
 * container for the triangle indices at a position and test these one by one, while
 * `DoQuickRaycast` reuses the triangle that an earlier query left in the caller's `RaycastHit`.
 */
#include "kart/track/Raycast.h"

#include "engine/assets/TextAsset.h"
#include "engine/base/Log.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Scenes.h"
#include "kart/physics/SurfaceData.h"
#include "kart/track/ExtraMath.h"
#include "kart/track/MeshColliderGUID.h"
#include "kart/track/TriangleContainer.h"

#include <algorithm>
#include <limits>

namespace OptimizedRaycast {
namespace {

/// What faces up less than this is a wall or an overhang, unless it is road.
constexpr float leastGroundNormalY = 0.01f;
constexpr float noDistance = std::numeric_limits<float>::max();

// The container's indices count into this vector and hits point into it, so its order and storage
// must stay as they are while a track is in use.
std::vector<Triangle> triangles;
TriangleContainer triangleContainer;

void AppendMesh(const MeshColliderGUID& marker, std::vector<Triangle>& gathered) {
    const Ref<SurfaceData> surfaceData = marker.Get<SurfaceData>();
    const bool isRoad = surfaceData && surfaceData->isRoad;
    const Mesh& mesh = *marker.collisionMesh;
    const auto corner = [&](std::size_t vertex) { return marker.transform->ToWorld(mesh.positions[vertex]); };
    for (const auto& indices : mesh.triangles) {
        for (std::size_t first = 0; first + 2 < indices.size(); first += 3) {
            Triangle triangle(corner(indices[first]), corner(indices[first + 1]), corner(indices[first + 2]));
            triangle.highPriority = isRoad;
            triangle.surfaceData = surfaceData;
            // This filter decides which mesh triangles get a number. Changing it shifts all later
            // indices and makes stored trees disagree with the scene.
            if (isRoad || triangle.p.n.y >= leastGroundNormalY)
                gathered.push_back(std::move(triangle));
        }
    }
}

/// Fills distance and point if the segment enters `triangle` from the front, no further than `reach` from its start.
bool Enters(const Triangle& triangle, Vec3 start, Vec3 end, float reach, RaycastHit& hit) {
    const float startHeight = triangle.p.SignedDistance(start);
    const float endHeight = triangle.p.SignedDistance(end);
    // Also keeps the division below from meeting zero, as the difference of the heights is
    // positive from here on. Heights of 0.5 and -1.5 put the crossing at 0.5 / 2 = a quarter of
    // the segment.
    if (!(startHeight >= 0 && endHeight < 0))
        return false;
    const Vec3 offset = (end - start) * (startHeight / (startHeight - endHeight));
    if (!triangle.Contains(start + offset) || Length(offset) > reach)
        return false;
    hit.distance = Length(offset);
    hit.point = start + offset;
    return true;
}

/// Keeps `hit` unless one of the triangles is entered sooner.
void FindNearest(std::span<const std::uint16_t> indices, Vec3 start, Vec3 end, RaycastHit& hit) {
    for (const std::uint16_t index : indices) {
        const Triangle& triangle = triangles[index];
        // The best distance so far is passed as the reach, so a triangle further away leaves `hit`
        // as it was.
        if (!Enters(triangle, start, end, hit.distance, hit))
            continue;
        hit.triangle = &triangle;
        hit.normal = triangle.p.n;
        if (!triangle.hasTrianglesOnTop)
            break;
    }
}

} // namespace

std::vector<Triangle> GatherTriangles(std::vector<Ref<MeshColliderGUID>> markers) {
    // The order in which the scenes yield their markers must not matter, since the tree's flags
    // and indices are matched to triangles by position alone.
    std::ranges::sort(markers, {}, [](const Ref<MeshColliderGUID>& marker) { return marker->guid; });
    std::vector<Triangle> gathered;
    for (const Ref<MeshColliderGUID>& marker : markers) {
        if (marker->isBox)
            std::ranges::move(ExtraMath::GetTriangles(*marker->boxCollider), std::back_inserter(gathered));
        else
            AppendMesh(*marker, gathered);
    }
    return gathered;
}

bool Raycast::InitRaycast(const Ref<TextAsset>& collisionTree) {
    // Whatever fails below, nobody may go on probing the previous track.
    triangles.clear();
    triangleContainer = {};

    auto stored = TriangleContainer::Read(collisionTree->bytes);
    if (!stored) {
        Log::Error(fmt::format("The collision tree {} can't be read: {}", collisionTree->path, stored.error()));
        return false;
    }
    std::vector<Triangle> gathered = GatherTriangles(Scenes::FindAll<MeshColliderGUID>());
    if (gathered.size() != stored->hasTrianglesOnTop.size()) {
        Log::Error("SOMEHOW TRIANGLES DON'T MATCH THE COLLISION DATA!");
        Log::Error(
            fmt::format("Triangle Count: {} Count should be: {}", gathered.size(), stored->hasTrianglesOnTop.size()));
        return false;
    }
    // The flags must be copied before `stored` is moved from below.
    for (std::size_t index = 0; index < gathered.size(); ++index)
        gathered[index].hasTrianglesOnTop = stored->hasTrianglesOnTop[index];
    triangles = std::move(gathered);
    triangleContainer = std::move(*stored);
    return true;
}

bool Raycast::DoRaycast(Vec3 start, Vec3 end, RaycastHit& hit) {
    // A wheel mostly stays on one triangle between queries, so the last one is tried before any
    // lookup. One with others on top is not taken this way, as a nearer one might be missed. The
    // normal needs no update, because the triangle is the same.
    if (hit.triangle && !hit.triangle->hasTrianglesOnTop && Enters(*hit.triangle, start, end, noDistance, hit))
        return true;

    hit = {.distance = noDistance};
    FindNearest(triangleContainer.GetTriangleIndices(start), start, end, hit);
    return hit.triangle != nullptr;
}

bool Raycast::DoSweep(Vec3 start, Vec3 end, RaycastHit& hit) {
    hit = {.distance = noDistance};
    const std::span underStart = triangleContainer.GetTriangleIndices(start),
                    underEnd = triangleContainer.GetTriangleIndices(end);
    FindNearest(underStart, start, end, hit);
    // Equal data pointers mean that both ends share a list, which need not be searched twice.
    // Otherwise the second search replaces the hit only if it finds one at least as near.
    if (underEnd.data() != underStart.data())
        FindNearest(underEnd, start, end, hit);
    return hit.triangle != nullptr;
}

bool Raycast::DoQuickRaycast(Vec3 start, Vec3 end, RaycastHit& hit) {
    if (!hit.triangle)
        return false;
    const Plane& plane = hit.triangle->p;
    const float t = -plane.SignedDistance(start) / Dot(plane.n, end - start);
    // Written as a negation so that not a number, from a segment lying within the plane, fails
    // too. From 0.3 above to 0.2 below, t is -0.3 / -0.5 = 0.6. A miss clears the triangle, so
    // further quick queries fail until a full one finds ground again.
    if (!(t >= 0 && t <= 1)) {
        hit = {};
        return false;
    }
    const Vec3 offset = (end - start) * t;
    hit.point = start + offset;
    hit.distance = Length(offset);
    return true;
}

// `t` counts lengths of `rayDirection`: straight down by 1 from 2 above level ground gives -2 / -1
// = 2.
void Raycast::RaycastPlane(Vec3 rayOrigin, Vec3 rayDirection, Vec3 pointOnPlane, Vec3 planeNormal, float& t) {
    const float approach = Dot(planeNormal, rayDirection);
    t = approach <= 0 ? Dot(planeNormal, pointOnPlane - rayOrigin) / approach : 0;
}

std::span<const Triangle> Raycast::Triangles() {
    return triangles;
}

const TriangleContainer& Raycast::Container() {
    return triangleContainer;
}

} // namespace OptimizedRaycast
