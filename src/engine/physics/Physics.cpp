/*
 * Passes queries and steps on to the one current PhysicsWorld, which must exist from Begin until
 * End.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/PhysicsWorld.h"

#include <algorithm>

// The direction may have any length but zero. A length of 250'000 is cut to 100'000, and a
// negative one becomes 0, for which Cast finds nothing.
std::optional<Hit> Physics::Ray(Vec3 from, Vec3 direction, float length, LayerMask layers, Triggers triggers) {
    return Segment(from, from + Normalise(direction) * Clamp(length, 0.0f, endless), layers, triggers);
}

std::optional<Hit> Physics::Segment(Vec3 a, Vec3 b, LayerMask layers, Triggers triggers) {
    return PhysicsWorld::Current().Cast(a, b, layers, triggers);
}

int Physics::Overlap(Vec3 centre, float radius, LayerMask layers, Triggers triggers, std::span<Ref<Collider>> found) {
    return PhysicsWorld::Current().Overlap(centre, radius, layers, triggers, found);
}

void Physics::Begin() {
    PhysicsWorld::current = std::make_unique<PhysicsWorld>();
}

void Physics::Step(float seconds) {
    PhysicsWorld::Current().Step(seconds);
}

void Physics::End() {
    PhysicsWorld::current.reset();
}
