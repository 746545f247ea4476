/*
 * Keeps a collider's counterpart in the physics world up to date, but lazily. Events only set
 * flags and note the proxy with the world once; CatchUp then renews layer and body, shape, pose
 * and place in the index, in that order. Nothing is noted while the id is 0, so Join has to hand
 * one out before it reports a change.
 */
#include "engine/physics/ColliderProxy.h"

#include "engine/physics/BulletMath.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/ProjectSettings.h"

#include <BulletCollision/CollisionShapes/btEmptyShape.h>

namespace {

/// What goes faster was put somewhere else, and must not fling away what it finds there.
constexpr float fastestTravel = 150;
/// A scale that differs by less is the same one, rounded differently at another rotation.
constexpr float scaleTolerance = 1e-3f;

btEmptyShape noShape;

} // namespace

ColliderProxy::ColliderProxy(Collider& collider) : collider(collider), object(0, nullptr, &noShape) {
    object.setUserPointer(this);
    object.setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
    // Asleep, it costs the simulation of free bodies nothing.
    object.forceActivationState(ISLAND_SLEEPING);
}

void ColliderProxy::Join() {
    id = PhysicsWorld::Current().NextId();
    // Forgotten, so that the first velocity measured after switching on is zero and not a leap
    // from the old place.
    lastCentre.reset();
    collider.transform->Watch(*this);
    OnRearranged();
}

void ColliderProxy::Leave() {
    collider.transform->Unwatch(*this);
    PhysicsWorld::Current().Remove(*this, isBehind);
    isBehind = false;
    id = 0;
}

void ColliderProxy::OnMoved() {
    // Further changes find isBehind set and are not noted again until CatchUp clears it.
    if (id != 0 && !std::exchange(isBehind, true))
        PhysicsWorld::Current().NoteChange(*this);
}

void ColliderProxy::OnRearranged() {
    isRearranged = true;
    OnMoved();
}

void ColliderProxy::OnShapeChanged() {
    shapeScale.reset();
    OnMoved();
}

void ColliderProxy::CatchUp() {
    isBehind = false;
    if (std::exchange(isRearranged, false))
        FindPlaceInTree();

    const Transform& transform = *collider.transform;
    const Vec3 scale = transform.WorldScale();
    // The tolerance is relative: at scale (10, 10, 10), of length 17.3, a difference up to about
    // 0.017 keeps the shape.
    if (!shapeScale || SquaredDistance(scale, *shapeScale) > Square(scaleTolerance) * SquaredLength(scale))
        Reshape(scale);

    const Quat rotation = transform.Rotation();
    object.setWorldTransform(ToBullet(transform.Position() + rotation * (shape ? shape->centre : Vec3{}), rotation));
    if (shape)
        PhysicsWorld::Current().Place(*this);
}

void ColliderProxy::FindPlaceInTree() {
    layer = collider.object->GetLayer();
    meets = ProjectSettings::Current().LayersThatMeet(layer);
    const Ref<Body> owner = collider.Owner();
    // An owner that is switched off counts as none.
    PhysicsWorld::Current().Assign(*this, owner && owner->IsActiveAndEnabled() ? owner.Get() : nullptr);
}

void ColliderProxy::Reshape(Vec3 scale) {
    // Comes first, because the next line frees the old shape, which a FreeMotion may have
    // borrowed.
    PhysicsWorld::Current().Withdraw(*this);
    shape = collider.MakeShape(scale);
    shapeScale = scale;
    object.setCollisionShape(shape ? &shape->Bullet() : &noShape);
}

Vec3 ColliderProxy::Centre() const {
    return FromBullet(object.getWorldTransform().getOrigin());
}

std::optional<ShapeHit> ColliderProxy::Cast(Vec3 from, Vec3 to, Faces faces) const {
    const btTransform& pose = object.getWorldTransform();
    // The pose has no scale, so the fraction holds in both spaces and only the normal has to be
    // turned back. There must be a shape.
    std::optional<ShapeHit> hit =
        shape->Cast(FromBullet(pose.invXform(ToBullet(from))), FromBullet(pose.invXform(ToBullet(to))), faces);
    if (hit)
        hit->normal = FromBullet(pose.getBasis() * ToBullet(hit->normal));
    return hit;
}

void ColliderProxy::MeasureVelocity(float seconds) {
    const Vec3 centre = Centre();
    // With steps of 0.02 seconds, a move of 3 or more in one step reaches the limit and counts as
    // standing still.
    const Vec3 velocity = (centre - lastCentre.value_or(centre)) / seconds;
    object.setLinearVelocity(ToBullet(SquaredLength(velocity) < Square(fastestTravel) ? velocity : Vec3{}));
    lastCentre = centre;
}
