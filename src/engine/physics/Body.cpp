/*
 * Registers a body with the physics world when it is switched on and has the colliders below look
 * up their owner again, and remembers where this step's moves began until the pose is set
 * outright.
 */
#include "engine/physics/Body.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderProxy.h"
#include "engine/physics/FreeMotion.h"
#include "engine/physics/PhysicsWorld.h"

Body::Body() = default;
Body::~Body() = default;

void Body::Describe(Description<Body>& d) {
    d.Field("kind", &Body::kind);
    d.Field("mass", &Body::mass);
}

void Body::OnEnable() {
    PhysicsWorld::Current().Add(*this);
    ReassignColliders();
}

void Body::OnDisable() {
    PhysicsWorld::Current().Remove(*this);
}

void Body::ReassignColliders() {
    object->Search(Inactive::Skip, [](Component& component) {
        if (const auto* collider = dynamic_cast<Collider*>(&component); collider && collider->proxy)
            collider->proxy->OnRearranged();
        return false;
    });
}

void Body::SetPose(Vec3 position, Quat rotation) {
    travel.reset();
    transform->SetPose(position, rotation);
}

void Body::MoveTo(Vec3 position, Quat rotation) {
    // Read before the transform changes. MoveTo from A to B and then to C keeps A, as `to` still
    // equals B; a transform set in between breaks that match.
    const Vec3 from = CameFrom();
    transform->SetPose(position, rotation);
    travel = {from, transform->Position()};
}

Vec3 Body::CameFrom() const {
    const Vec3 position = transform->Position();
    return travel && travel->to == position ? travel->from : position;
}
