#pragma once

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderIndex.h"
#include "engine/physics/ColliderShape.h"

#include <BulletDynamics/Dynamics/btRigidBody.h>

/// A collider as the physics world holds it. Changes of the collider are only noted; the world has it catch up before
/// it looks at any.
class ColliderProxy final : public TransformWatcher {
public:
    explicit ColliderProxy(Collider& collider);

    /// Null for what stands for a free body as a whole.
    static ColliderProxy* Of(const btCollisionObject& object) {
        return static_cast<ColliderProxy*>(object.getUserPointer());
    }

    void Join();
    void Leave();
    void OnMoved() override;
    void OnRearranged() override;
    void OnShapeChanged();
    void CatchUp();

    bool HasBodyOfKind(Body::Kind kind) const { return body && body->kind == kind; }
    Vec3 Centre() const;
    /// In the world's space.
    std::optional<ShapeHit> Cast(Vec3 from, Vec3 to, Faces faces) const;
    /// Once a step, for the free bodies that it pushes.
    void MeasureVelocity(float seconds);
    bool IsMoving() const { return !object.getLinearVelocity().fuzzyZero(); }

    Collider& collider;
    /// Another one each time the collider is switched on, and 0 while it is off. Whatever is reported is ordered by it.
    std::uint64_t id = 0;
    Layer layer;
    LayerMask meets;
    Body* body = nullptr;
    std::unique_ptr<ColliderShape> shape;
    btRigidBody object;
    /// In the world, with a little to spare.
    Box bounds;
    ColliderIndex::Entry entry;
    bool hasMovedUnsimulated = false;

private:
    void FindPlaceInTree();
    void Reshape(Vec3 scale);

    bool isBehind = false;
    bool isRearranged = true;
    std::optional<Vec3> shapeScale;
    std::optional<Vec3> lastCentre;
};
