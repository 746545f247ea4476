/*
 * Runs a closest-point test on two Bullet collision objects and keeps the deepest of the points
 * that are reported. The pair is put in order of shape complexity, each object is wrapped for
 * Bullet, and a collector receives the points from an algorithm that is created for this one test
 * and destroyed right after it.
 */
#include "engine/physics/Narrowphase.h"

#include "engine/physics/BulletMath.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <btBulletCollisionCommon.h>

namespace {

class DeepestPoint final : public btManifoldResult {
public:
    DeepestPoint(const btCollisionObjectWrapper& a, const btCollisionObjectWrapper& b, float gap)
        : btManifoldResult(&a, &b) {
        m_closestPointDistanceThreshold = gap;
    }

    // Bullet's distance is negative for an overlap, so the depth is its negation: a distance of
    // -0.3 gives a depth of 0.3, a gap of 0.01 gives -0.01. Of two equally deep points the first
    // one stays.
    void addContactPoint(const btVector3& normalOnB, const btVector3& point, btScalar distance) override {
        if (distance <= m_closestPointDistanceThreshold && (!deepest || -distance > deepest->depth))
            deepest = {{FromBullet(point), FromBullet(normalOnB)}, -distance};
    }

    std::optional<Penetration> deepest;
};

/// With the simpler shape first none of Bullet's algorithms swaps the two, and normals keep their sense.
int Complexity(const btCollisionObject& object) {
    const btCollisionShape& shape = *object.getCollisionShape();
    return shape.getShapeType() == SPHERE_SHAPE_PROXYTYPE ? 0 : shape.isConvex() ? 1 : 2;
}

btCollisionObjectWrapper Wrap(const btCollisionObject& object) {
    return {nullptr, object.getCollisionShape(), &object, object.getWorldTransform(), -1, -1};
}

} // namespace

Narrowphase::Narrowphase(btCollisionConfiguration& configuration) : btCollisionDispatcher(&configuration) {
    // Exact, and far cheaper than the general algorithm for a kart that is deep inside a trigger.
    registerClosestPointsCreateFunc(SPHERE_SHAPE_PROXYTYPE, BOX_SHAPE_PROXYTYPE, &sphereAndBox);
}

std::optional<Penetration> Narrowphase::Deepest(const btCollisionObject& a, const btCollisionObject& b, float gap) {
    if (Complexity(a) > Complexity(b)) {
        std::optional<Penetration> reversed = Deepest(b, a, gap);
        // The swapped call measured its normal towards `b`, so it is turned round for the caller.
        if (reversed)
            reversed->point.normal = -reversed->point.normal;
        return reversed;
    }
    const btCollisionObjectWrapper first = Wrap(a), second = Wrap(b);
    DeepestPoint result(first, second, gap);
    btCollisionAlgorithm* algorithm = findAlgorithm(&first, &second, nullptr, BT_CLOSEST_POINT_ALGORITHMS);
    algorithm->processCollision(&first, &second, btDispatcherInfo(), &result);
    // The memory belongs to the dispatcher, so the destructor is called by hand and the memory
    // goes back separately.
    algorithm->~btCollisionAlgorithm();
    freeCollisionAlgorithm(algorithm);
    return result.deepest;
}
