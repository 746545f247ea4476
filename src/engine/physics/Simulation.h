#pragma once

#include <btBulletDynamicsCommon.h>

/// Bullet's world, set up to pair only free bodies with what they may hit.
class Simulation {
public:
    Simulation();

    btDefaultCollisionConfiguration configuration;

private:
    struct Dispatcher final : btCollisionDispatcher {
        using btCollisionDispatcher::btCollisionDispatcher;
        bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override;
    };

    struct PairFilter final : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
    };

    struct World final : btDiscreteDynamicsWorld {
        using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
        // Bullet would measure speeds since its last step, which may be minutes ago; the proxies know better.
        void saveKinematicState(btScalar) override {}
    };

    Dispatcher dispatcher{&configuration};
    PairFilter pairFilter;
    btSequentialImpulseConstraintSolver solver;

public:
    btDbvtBroadphase broadphase;
    World world{&dispatcher, &broadphase, &solver, &configuration};
};
