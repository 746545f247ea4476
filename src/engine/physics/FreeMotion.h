#pragma once

#include "engine/scene/Layers.h"

#include <btBulletDynamicsCommon.h>

#include <optional>
#include <span>

class Body;
class ColliderProxy;

/// A free body in Bullet's simulation, made of its solid colliders. It is thrown away and made anew whenever they
/// change, since it borrows their shapes.
class FreeMotion final : public btRigidBody {
public:
    /// Those of `colliders` that belong to the body count.
    FreeMotion(Body& body, std::span<ColliderProxy* const> colliders, btDynamicsWorld& world);
    ~FreeMotion() override;

    /// Neither the mass has changed nor which colliders are solid.
    bool Fits(std::span<ColliderProxy* const> colliders) const;
    /// Takes over what the game has done to the body since the last step.
    void ReadBody();
    void WriteBody();

    Layer layer;
    LayerMask meets;

private:
    bool IsMadeOf(const ColliderProxy& collider) const;
    void Assemble(std::span<ColliderProxy* const> colliders);

    Body& body;
    btDynamicsWorld& world;
    btCompoundShape compound{false};
    /// From the body's origin to its centre of mass.
    btTransform toCentre = btTransform::getIdentity();
    float builtMass;
    std::optional<std::uint32_t> knownPose;
};
