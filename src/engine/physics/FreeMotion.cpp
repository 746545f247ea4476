/*
 * Runs a free body as one Bullet rigid body. The constructor joins its solid convex colliders into
 * a compound around their common centre, takes over the body's state and enters the world, which
 * the destructor leaves. ReadBody carries the game's changes into the simulation, and WriteBody
 * carries the result back. Both keep track of what they have already exchanged, so that an
 * untouched body can fall asleep.
 */
#include "engine/physics/FreeMotion.h"

#include "engine/physics/BulletMath.h"
#include "engine/physics/ColliderProxy.h"

#include <algorithm>

namespace {

constexpr float leastMass = 0.001f;
/// What has fallen off the world so far would fall, and keep the simulation awake, for ever.
constexpr float bottom = -500;

// The base class is constructed before `compound`, so it starts with this one; a body without
// solid colliders keeps it.
btEmptyShape notYetAssembled;

btTransform PoseOf(const Body& body) {
    return ToBullet(body.transform->Position(), body.transform->Rotation());
}

} // namespace

FreeMotion::FreeMotion(Body& body, std::span<ColliderProxy* const> colliders, btDynamicsWorld& world)
    : btRigidBody(1, nullptr, &notYetAssembled), body(body), world(world), builtMass(body.mass) {
    Assemble(colliders);
    // Bullet would take a mass of 0 for a body that cannot move.
    const float mass = std::max(body.mass, leastMass);
    btVector3 inertia(mass, mass, mass);
    if (compound.getNumChildShapes() > 0) {
        compound.calculateLocalInertia(mass, inertia);
        setCollisionShape(&compound);
    }
    setMassProps(mass, inertia);
    setFriction(0.8f);
    // Round things would roll, and keep the simulation awake, for ever.
    setDamping(0.05f, 0.4f);
    ReadBody();
    world.addRigidBody(this);
}

FreeMotion::~FreeMotion() {
    world.removeRigidBody(this);
}

bool FreeMotion::IsMadeOf(const ColliderProxy& collider) const {
    // Triangle meshes are not convex and drop out here.
    return collider.body == &body && !collider.collider.trigger && collider.shape &&
           collider.shape->Bullet().isConvex();
}

void FreeMotion::Assemble(std::span<ColliderProxy* const> colliders) {
    const btTransform toBody = PoseOf(body).inverse();
    btVector3 sum(0, 0, 0);
    for (ColliderProxy* collider : colliders) {
        if (!IsMadeOf(*collider))
            continue;
        const btTransform place = toBody * collider->object.getWorldTransform();
        compound.addChildShape(place, &collider->shape->Bullet());
        sum += place.getOrigin();
        // With colliders on several layers, the last one decides.
        layer = collider->layer;
        meets = collider->meets;
    }
    const int count = compound.getNumChildShapes();
    // The plain average, whatever the sizes: children at x = 0 and 2 give 1, and then lie at -1
    // and 1. Without children the divisor is 1.
    toCentre.setOrigin(sum / static_cast<float>(std::max(count, 1)));
    for (int child = 0; child < count; ++child)
        compound.updateChildTransform(child, toCentre.inverse() * compound.getChildTransform(child));
}

bool FreeMotion::Fits(std::span<ColliderProxy* const> colliders) const {
    const auto solid = std::ranges::count_if(colliders, [this](const ColliderProxy* each) { return IsMadeOf(*each); });
    // `builtMass` is the mass before it was raised to `leastMass`, so a body of mass 0 still fits.
    return body.mass == builtMass && solid == compound.getNumChildShapes();
}

void FreeMotion::ReadBody() {
    // `knownPose` is empty at first, so the constructor's call sets the pose in any case.
    if (body.transform->Version() != knownPose) {
        knownPose = body.transform->Version();
        setCenterOfMassTransform(PoseOf(body) * toCentre);
        activate();
    }
    // WriteBody left the simulation's own velocities in the body, so a difference comes from
    // outside.
    const bool wasPushed = body.force != Vec3{} || body.torque != Vec3{} ||
                           body.velocity != FromBullet(getLinearVelocity()) ||
                           body.angularVelocity != FromBullet(getAngularVelocity());
    if (!wasPushed)
        return;
    setLinearVelocity(ToBullet(body.velocity));
    setAngularVelocity(ToBullet(body.angularVelocity));
    // Emptied as they are handed over, so that each push acts once.
    applyCentralForce(ToBullet(std::exchange(body.force, {})));
    applyTorque(ToBullet(std::exchange(body.torque, {})));
    activate();
}

void FreeMotion::WriteBody() {
    if (isActive() && getCenterOfMassPosition().y() < bottom) {
        clearForces();
        setLinearVelocity({0, 0, 0});
        setAngularVelocity({0, 0, 0});
        forceActivationState(ISLAND_SLEEPING);
    }
    body.velocity = FromBullet(getLinearVelocity());
    body.angularVelocity = FromBullet(getAngularVelocity());
    if (!isActive())
        return;
    const btTransform pose = getCenterOfMassTransform() * toCentre.inverse();
    body.transform->SetPose(FromBullet(pose.getOrigin()), FromBullet(pose.getRotation()));
    // Read after SetPose; otherwise the body's own move would pass for one by the game and wake it
    // each time.
    knownPose = body.transform->Version();
}
