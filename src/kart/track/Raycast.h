#pragma once

#include "kart/track/Triangle.h"

#include <span>
#include <vector>

class MeshColliderGUID;
class TextAsset;

namespace OptimizedRaycast {

struct TriangleContainer;

/// The answer to a probe. Keep one for each probe: its triangle is where the next query looks first.
struct RaycastHit {
    float distance = 0;
    Vec3 point, normal;
    /// Valid until the next track is loaded.
    const Triangle* triangle = nullptr;
};

/// The ground triangles of `markers`, in the order in which a collision tree counts them.
std::vector<Triangle> GatherTriangles(std::vector<Ref<MeshColliderGUID>> markers);

/// The wheels' own raycast against the ground of the loaded track: much cheaper than the engine's, but only for short
/// probes that point more or less down, since it looks at nothing but the cell under their start.
class Raycast {
public:
    /// Matches the stored tree with the ground of the open scenes. If the tree is broken or made for other ground,
    /// logs why, holds no triangles and gives false: the scene must then drop it, so that wheels use the engine's rays.
    [[nodiscard]] static bool InitRaycast(const Ref<TextAsset>& collisionTree);

    /// Finds the nearest triangle that the segment enters from the front.
    static bool DoRaycast(Vec3 start, Vec3 end, RaycastHit& hit);
    /// The same for a segment of a few metres in any direction: it looks under both its ends.
    static bool DoSweep(Vec3 start, Vec3 end, RaycastHit& hit);
    /// Only crosses the endless plane of the triangle in `hit`.
    static bool DoQuickRaycast(Vec3 start, Vec3 end, RaycastHit& hit);
    /// `t` tells how far along the ray the plane lies; 0 for a ray that runs with the plane's normal.
    static void RaycastPlane(Vec3 rayOrigin, Vec3 rayDirection, Vec3 pointOnPlane, Vec3 planeNormal, float& t);

    static std::span<const Triangle> Triangles();
    /// Has no cells while no tree is loaded.
    static const TriangleContainer& Container();
};

} // namespace OptimizedRaycast
