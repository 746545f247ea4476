/*
 * Builds the geometry behind the colliders and answers segment casts against it in the shape's own
 * space. Boxes and spheres are kept around their own middle, with the offset in `centre`, while a
 * mesh has its corners scaled from the object's origin. Boxes and spheres report nothing for a
 * segment that starts inside them.
 */
#include "engine/physics/ColliderShape.h"

#include "engine/physics/BulletMath.h"
#include "engine/render/Mesh.h"

#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <vector>

// Boxes and spheres answer rays by formula: Bullet's iterative cast is slower, and millimetres off on long rays.

namespace {

class BoxShape final : public ColliderShape {
public:
    // `half` is declared before `box`, which is built from it.
    explicit BoxShape(Vec3 size) : half(size / 2), box(ToBullet(half)) {}

    btCollisionShape& Bullet() override { return box; }

    std::optional<ShapeHit> Cast(Vec3 from, Vec3 to, Faces) override {
        const Vec3 way = to - from;
        ShapeHit entry{-infinity, {}};
        float exit = 1;
        // Each axis limits the segment to the stretch between two faces; the latest entry and the
        // earliest exit count. From x = -3 to 1 against a half size of 1, it enters at (-1 + 3) /
        // 4 = 0.5 with normal -x and leaves at 1.
        for (int axis = 0; axis < 3; ++axis) {
            // Parallel to these faces, the segment either misses the box or is not limited by
            // them, and there is nothing to divide by.
            if (way[axis] == 0) {
                if (std::abs(from[axis]) > half[axis])
                    return {};
                continue;
            }
            const float side = -Sign(way[axis]);
            exit = std::min(exit, (-side * half[axis] - from[axis]) / way[axis]);
            if (const float enters = (side * half[axis] - from[axis]) / way[axis]; enters > entry.fraction) {
                entry = {enters, {}};
                entry.normal[axis] = side;
            }
        }
        // A negative entry means that it starts inside or heads away. An entry after the exit
        // means that it is never between all the faces at once, or that the box lies beyond its
        // end.
        if (entry.fraction < 0 || entry.fraction > exit)
            return {};
        return entry;
    }

private:
    Vec3 half;
    btBoxShape box;
};

class SphereShape final : public ColliderShape {
public:
    explicit SphereShape(float radius) : sphere(radius) {}

    btCollisionShape& Bullet() override { return sphere; }

    std::optional<ShapeHit> Cast(Vec3 from, Vec3 to, Faces) override {
        const float length = Distance(from, to);
        const Vec3 direction = Normalise(to - from);
        // The distance along the line to the point nearest the centre. From x = -3 to 1 with
        // radius 1, that is 3, half the chord is 1, and the hit lies at 3 - 1 = 2, a fraction of
        // 0.5.
        const float toNearest = -Dot(from, direction);
        const float halfChordSquared = Square(sphere.getRadius()) - SquaredLength(from + direction * toNearest);
        if (halfChordSquared < 0 || length == 0)
            return {};
        const float distance = toNearest - std::sqrt(halfChordSquared);
        if (distance < 0 || distance > length)
            return {};
        return ShapeHit{distance / length, Normalise(from + direction * distance)};
    }

private:
    btSphereShape sphere;
};

class NearestTriangle final : public btTriangleRaycastCallback {
public:
    using btTriangleRaycastCallback::btTriangleRaycastCallback;

    btScalar reportHit(const btVector3& normal, btScalar fraction, int, int) override {
        hit = {fraction, FromBullet(normal)};
        // Bullet takes this as the new limit and ignores triangles farther away, so the last hit
        // reported is the nearest.
        return fraction;
    }

    std::optional<ShapeHit> hit;
};

class MeshShape final : public ColliderShape {
public:
    // `view` points into both vectors and `tree` into `view`, so the members must stay in this
    // order and the vectors must not change afterwards. There must be at least one corner.
    MeshShape(std::vector<Vec3> scaledCorners, std::vector<int> triangleIndices)
        : corners(std::move(scaledCorners)), indices(std::move(triangleIndices)),
          view(static_cast<int>(indices.size() / 3), indices.data(), 3 * sizeof(int), static_cast<int>(corners.size()),
               &corners.front().x, sizeof(Vec3)),
          tree(&view, true) {}

    btCollisionShape& Bullet() override { return tree; }

    std::optional<ShapeHit> Cast(Vec3 from, Vec3 to, Faces faces) override {
        NearestTriangle nearest(ToBullet(from), ToBullet(to),
                                faces == Faces::Front ? NearestTriangle::kF_FilterBackfaces : NearestTriangle::kF_None);
        tree.performRaycast(&nearest, ToBullet(from), ToBullet(to));
        return nearest.hit;
    }

private:
    std::vector<Vec3> corners;
    std::vector<int> indices;
    btTriangleIndexVertexArray view;
    btBvhTriangleMeshShape tree;
};

} // namespace

std::unique_ptr<ColliderShape> ColliderShape::OfBox(Vec3 centre, Vec3 size) {
    auto shape = std::make_unique<BoxShape>(Abs(size));
    shape->centre = centre;
    return shape;
}

std::unique_ptr<ColliderShape> ColliderShape::OfSphere(Vec3 centre, float radius) {
    auto shape = std::make_unique<SphereShape>(std::abs(radius));
    shape->centre = centre;
    return shape;
}

// For a mirrored scale the whole index list is reversed: 0 1 2, 3 4 5 becomes 5 4 3, 2 1 0, which
// turns the winding of each triangle round.
std::unique_ptr<ColliderShape> ColliderShape::OfMesh(const Mesh& mesh, Vec3 scale) {
    std::vector<int> indices;
    for (const auto& subMesh : mesh.triangles)
        indices.insert(indices.end(), subMesh.begin(), subMesh.end());
    if (indices.size() < 3)
        return nullptr;
    // A mirrored mesh keeps its front.
    if (scale.x * scale.y * scale.z < 0)
        std::ranges::reverse(indices);

    std::vector<Vec3> corners = mesh.positions;
    for (Vec3& corner : corners)
        corner = Scale(corner, scale);
    return std::make_unique<MeshShape>(std::move(corners), std::move(indices));
}
