#pragma once

#include "engine/math/Vectors.h"

#include <memory>
#include <optional>

class btCollisionShape;
class Mesh;

enum class Faces { Front, Both };

struct ShapeHit {
    /// From 0 at the segment's start to 1 at its end.
    float fraction = 0;
    Vec3 normal;
};

/// The geometry of one collider at its scale in the world, around its own centre.
class ColliderShape {
public:
    static std::unique_ptr<ColliderShape> OfBox(Vec3 centre, Vec3 size);
    static std::unique_ptr<ColliderShape> OfSphere(Vec3 centre, float radius);
    /// Null for a mesh without triangles.
    static std::unique_ptr<ColliderShape> OfMesh(const Mesh& mesh, Vec3 scale);

    virtual ~ColliderShape() = default;

    virtual btCollisionShape& Bullet() = 0;
    /// Where the segment first enters the shape, all in the shape's own space.
    virtual std::optional<ShapeHit> Cast(Vec3 from, Vec3 to, Faces faces) = 0;

    /// From the object's origin, along its axes.
    Vec3 centre;
};
