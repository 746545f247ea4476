#include "engine/physics/Simulation.h"

#include "engine/physics/ColliderProxy.h"
#include "engine/physics/FreeMotion.h"

namespace {

constexpr float gravity = -9.81f;

btDefaultCollisionConstructionInfo SmallPools() {
    btDefaultCollisionConstructionInfo pools;
    pools.m_defaultMaxPersistentManifoldPoolSize = 512;
    pools.m_defaultMaxCollisionAlgorithmPoolSize = 1024;
    return pools;
}

const FreeMotion* AsFree(const btCollisionObject* object) {
    return ColliderProxy::Of(*object) ? nullptr : static_cast<const FreeMotion*>(object);
}

} // namespace

Simulation::Simulation() : configuration(SmallPools()) {
    // Pairs are looked for when the simulation runs, not each time a kart moves.
    broadphase.m_deferedcollide = true;
    // The bounds of what moves reach ahead by four times its size, so that it is sorted in anew only every few steps.
    broadphase.setVelocityPrediction(8);
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&pairFilter);
    world.setForceUpdateAllAabbs(false);
    world.setGravity({0, gravity, 0});
}

bool Simulation::PairFilter::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
    return AsFree(static_cast<btCollisionObject*>(a->m_clientObject)) ||
           AsFree(static_cast<btCollisionObject*>(b->m_clientObject));
}

bool Simulation::Dispatcher::needsCollision(const btCollisionObject* a, const btCollisionObject* b) {
    if (!a->isActive() && !b->isActive())
        return false;
    if (!AsFree(a))
        std::swap(a, b);
    const LayerMask meets = AsFree(a)->meets;
    if (const FreeMotion* free = AsFree(b))
        return meets.Has(free->layer);
    // The colliders of free bodies take part through their body.
    const ColliderProxy& other = *ColliderProxy::Of(*b);
    return meets.Has(other.layer) && !other.collider.trigger && !other.HasBodyOfKind(Body::Kind::Free);
}
