#pragma once

#include "engine/physics/Contact.h"

#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>
#include <BulletCollision/CollisionDispatch/btSphereBoxCollisionAlgorithm.h>

#include <optional>

/// The place where two shapes reach farthest into each other.
struct Penetration {
    ContactPoint point;
    /// Negative for a gap.
    float depth = 0;
};

/// Tests one pair of shapes at a time, outside of any simulation.
class Narrowphase : private btCollisionDispatcher {
public:
    explicit Narrowphase(btCollisionConfiguration& configuration);

    /// Nothing if they are more than `gap` apart. The normal points towards `a`.
    std::optional<Penetration> Deepest(const btCollisionObject& a, const btCollisionObject& b, float gap = 0);

private:
    bool needsCollision(const btCollisionObject*, const btCollisionObject*) override { return true; }

    btSphereBoxCollisionAlgorithm::CreateFunc sphereAndBox;
};
