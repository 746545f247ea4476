/*
 * Keeps track of colliders and bodies, answers segment and sphere queries, and runs the physics
 * step. Changed colliders wait in a list, and CatchUp works through it before a query and between
 * the stages of a step, so that tests see the present positions. A step pushes guided bodies out
 * of walls, measures velocities, lets Bullet move the free bodies, and finally tests the colliders
 * that have a body against their neighbours. Neighbour searches share the buffer `near`, so one
 * result must be used up before the next search.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/physics/BulletMath.h"
#include "engine/physics/ColliderProxy.h"
#include "engine/physics/FreeMotion.h"
#include "engine/physics/Simulation.h"

#include <algorithm>

namespace {

/// A guided body is left this deep in a wall, so that it still touches it in the next step.
constexpr float restingDepth = 0.002f;
/// Free bodies come to rest up to this far from what they lie on.
constexpr float restingGap = 0.02f;
/// Each round frees a body from one wall, and may press it into the other one of a corner.
constexpr int pushRounds = 8;

/// The first of the colliders shown to it that a segment enters.
struct NearestHit {
    void Try(ColliderProxy& candidate) {
        const std::optional<ShapeHit> entry = candidate.Cast(from, to, faces);
        // On equal fractions the lower id wins, so the result doesn't depend on the order in which
        // candidates are shown.
        if (entry && (!proxy || std::pair(entry->fraction, candidate.id) < std::pair(hit.fraction, proxy->id))) {
            hit = *entry;
            proxy = &candidate;
        }
    }

    Vec3 Point() const { return LerpUnclamped(from, to, hit.fraction); }

    Vec3 from, to;
    Faces faces;
    ShapeHit hit{};
    ColliderProxy* proxy = nullptr;
};

// Both faces count, so a mesh stops a centre from either side. Without a way to go there is no
// test, and `proxy` stays null.
NearestHit FirstWallBetween(Vec3 from, Vec3 to, std::span<ColliderProxy* const> walls) {
    NearestHit nearest{from, to, Faces::Both};
    if (from != to)
        for (ColliderProxy* wall : walls)
            nearest.Try(*wall);
    return nearest;
}

Box BoundsOf(const btCollisionObject& object, float margin = 0) {
    btVector3 min, max;
    object.getCollisionShape()->getAabb(object.getWorldTransform(), min, max);
    return {FromBullet(min) - Vec3::one * margin, FromBullet(max) + Vec3::one * margin};
}

bool IsFoundBy(const ColliderProxy& proxy, Triggers triggers) {
    return triggers == Triggers::Include || !proxy.collider.trigger;
}

// This isn't symmetric: a collider without a body can be a wall for a guided one, but not the
// reverse. Solid guided bodies on different layers are walls for each other, while those on the
// same layer are not.
bool IsWallFor(const ColliderProxy& guided, const ColliderProxy& other) {
    return guided.HasBodyOfKind(Body::Kind::Guided) && !other.collider.trigger && other.layer != guided.layer &&
           other.body != guided.body && !other.HasBodyOfKind(Body::Kind::Free);
}

} // namespace

std::unique_ptr<PhysicsWorld> PhysicsWorld::current;

PhysicsWorld::PhysicsWorld()
    : simulation(std::make_unique<Simulation>()), index(std::make_unique<ColliderIndex>()),
      narrowphase(simulation->configuration) {
    near.reserve(256);
    changed.reserve(256);
    movedUnsimulated.reserve(256);
}

PhysicsWorld::~PhysicsWorld() = default;

// Who is in the world

void PhysicsWorld::Add(Body& body) {
    bodies.push_back(&body);
}

void PhysicsWorld::Remove(Body& body) {
    std::erase(bodies, &body);
    body.freeMotion.reset();
    body.travel.reset();
    // It runs backwards because Assign erases the proxy from `movers`, which shifts only the
    // entries already visited.
    for (std::size_t i = movers.size(); i-- > 0;) {
        if (ColliderProxy& proxy = *movers[i]; proxy.body == &body) {
            Assign(proxy, nullptr);
            proxy.OnRearranged();
        }
    }
}

void PhysicsWorld::Assign(ColliderProxy& proxy, Body* body) {
    if (proxy.body) {
        // The old body's motion was made for a set of colliders that no longer holds.
        // MoveFreeBodies makes a new one if the body is still free, and checks the new owner's
        // motion with Fits.
        proxy.body->freeMotion.reset();
        std::erase(movers, &proxy);
    }
    proxy.body = body;
    proxy.object.setLinearVelocity({0, 0, 0});
    if (body)
        movers.insert(std::ranges::upper_bound(movers, proxy.id, {}, &ColliderProxy::id), &proxy);
}

void PhysicsWorld::Place(ColliderProxy& proxy) {
    // The margin lets the search in FindMeetings reach something that a free body rests on without
    // quite touching it.
    proxy.bounds = BoundsOf(proxy.object, restingGap);
    index->Place(proxy);
    // Most colliders are triggers, and no free body bounces off one.
    if (proxy.collider.trigger)
        return;
    // A solid collider enters Bullet's world the first time it is placed. After that it is only
    // put on the list, and the flag keeps it from being listed twice however often it moves before
    // Bullet next runs.
    if (!proxy.object.getBroadphaseHandle())
        simulation->world.addCollisionObject(&proxy.object);
    else if (!std::exchange(proxy.hasMovedUnsimulated, true))
        movedUnsimulated.push_back(&proxy);
}

void PhysicsWorld::Withdraw(ColliderProxy& proxy) {
    index->Withdraw(proxy);
    if (std::exchange(proxy.hasMovedUnsimulated, false))
        std::erase(movedUnsimulated, &proxy);
    if (proxy.body)
        proxy.body->freeMotion.reset();
    // It was added as a plain collision object, so it leaves through the base class, past the
    // dynamics world's own handling of rigid bodies.
    if (proxy.object.getBroadphaseHandle())
        simulation->world.btCollisionWorld::removeCollisionObject(&proxy.object);
}

void PhysicsWorld::Remove(ColliderProxy& proxy, bool hasNotedChange) {
    Withdraw(proxy);
    Assign(proxy, nullptr);
    // A proxy left in the list would be visited by CatchUp after it is gone. The caller knows
    // whether it is listed, which saves a search when it isn't.
    if (hasNotedChange)
        std::erase(changed, &proxy);
}

void PhysicsWorld::CatchUp() {
    for (ColliderProxy* proxy : changed)
        proxy->CatchUp();
    changed.clear();
}

// Queries

std::vector<ColliderProxy*>& PhysicsWorld::Near(const Box& bounds, LayerMask layers) {
    near.clear();
    index->InBox(bounds, layers, [&](ColliderProxy& proxy) {
        if (proxy.bounds.Meets(bounds))
            near.push_back(&proxy);
    });
    std::ranges::sort(near, {}, &ColliderProxy::id);
    return near;
}

std::optional<Hit> PhysicsWorld::Cast(Vec3 from, Vec3 to, LayerMask layers, Triggers triggers) {
    if (from == to || !IsFinite(to - from))
        return {};
    CatchUp();
    NearestHit nearest{from, to, Faces::Front};
    index->AlongSegment(from, to, layers, [&](ColliderProxy& proxy) {
        if (IsFoundBy(proxy, triggers))
            nearest.Try(proxy);
    });
    if (!nearest.proxy)
        return {};
    // The fraction runs along the whole segment: 0.25 on a segment of length 40 is a distance of
    // 10.
    return Hit{nearest.Point(), nearest.hit.normal, nearest.hit.fraction * Distance(from, to),
               &nearest.proxy->collider};
}

int PhysicsWorld::Overlap(Vec3 centre, float radius, LayerMask layers, Triggers triggers,
                          std::span<Ref<Collider>> found) {
    CatchUp();
    btSphereShape sphere(radius);
    btCollisionObject probe;
    probe.setCollisionShape(&sphere);
    probe.setWorldTransform(ToBullet(centre, Quat::identity));

    std::size_t count = 0;
    // The cheap conditions come first, so once `found` is full no more shapes are tested. An empty
    // span gives 0.
    for (ColliderProxy* proxy : Near(BoundsOf(probe), layers))
        if (count < found.size() && IsFoundBy(*proxy, triggers) && narrowphase.Deepest(probe, proxy->object))
            found[count++] = &proxy->collider;
    return static_cast<int>(count);
}

// The step

void PhysicsWorld::Step(float seconds) {
    CatchUp();
    for (ColliderProxy* mover : movers)
        if (mover->HasBodyOfKind(Body::Kind::Guided) && mover->shape && !mover->collider.trigger)
            KeepOutOfWalls(*mover);
    for (ColliderProxy* mover : movers)
        mover->MeasureVelocity(seconds);
    for (Body* body : bodies)
        body->travel.reset();

    MoveFreeBodies(seconds);
    // Bullet may just have moved free bodies, so their colliders must catch up before anyone looks
    // for meetings.
    CatchUp();
    for (ColliderProxy* mover : movers)
        if (mover->shape)
            FindMeetings(*mover);
    meetings.Deliver();
}

void PhysicsWorld::KeepOutOfWalls(ColliderProxy& guided) {
    const Vec3 back = guided.body->CameFrom() - guided.body->transform->Position();
    const Vec3 from = guided.Centre() + back;

    // A push is never longer than the way that led into the wall, or than half of the body.
    const float reach = Length(back) + Length(BoundsOf(guided.object).Size()) / 2;
    // This is the shared buffer itself, filtered in place. Nothing called from here on may search
    // with Near while `walls` is in use.
    std::vector<ColliderProxy*>& walls = Near(BoundsOf(guided.object, reach), guided.meets & ~LayerMask(guided.layer));
    std::erase_if(walls, [&](const ColliderProxy* other) { return !IsWallFor(guided, *other); });

    const bool slid = SlideAlongWalls(guided, from, walls);
    const bool pushed = PushOutOfWalls(guided, walls);
    // Squeezed in somewhere, it stays where it was rather than come out on the other side.
    if ((slid || pushed) && FirstWallBetween(from, guided.Centre(), walls).proxy)
        Shift(guided, from - guided.Centre());
}

/// A centre that has passed a wall would be pushed out behind it: this brings it back in front first.
bool PhysicsWorld::SlideAlongWalls(ColliderProxy& guided, Vec3 from, std::span<ColliderProxy* const> walls) {
    constexpr float inFront = 0.01f;
    for (int round = 0; round < pushRounds; ++round) {
        const NearestHit wall = FirstWallBetween(from, guided.Centre(), walls);
        if (!wall.proxy)
            return round > 0;
        const Vec3 normal = wall.hit.normal;
        meetings.AddContact(guided, *wall.proxy, {wall.Point(), normal});
        // Only the part along the normal changes, so movement along the wall is kept. For a floor
        // at height 0 and a centre at -0.5, the shift is 0.5 + 0.01 upwards, and the centre ends
        // 0.01 above the floor.
        Shift(guided, normal * (Dot(wall.Point() - guided.Centre(), normal) + inFront));
    }
    return true;
}

/// Only the deepest point counts in each round: the seams between a wall's triangles then never catch the body.
bool PhysicsWorld::PushOutOfWalls(ColliderProxy& guided, std::span<ColliderProxy* const> walls) {
    for (int round = 0; round < pushRounds; ++round) {
        std::optional<Penetration> deepest;
        const ColliderProxy* deepestWall = nullptr;
        for (const ColliderProxy* wall : walls) {
            const std::optional<Penetration> overlap = narrowphase.Deepest(guided.object, wall->object);
            if (overlap && (!deepest || overlap->depth > deepest->depth)) {
                deepest = overlap;
                deepestWall = wall;
            }
        }
        // FindContact leaves out walls, so their contacts are collected here and in
        // SlideAlongWalls, even if the touch is too shallow for a push.
        if (deepest)
            meetings.AddContact(guided, *deepestWall, deepest->point);
        // A depth of 0.05 leads to a push of 0.048, which leaves 0.002. That is below the limit of
        // 0.004, so a body at rest isn't pushed again in every step. The result tells whether
        // anything was shifted.
        if (!deepest || deepest->depth < 2 * restingDepth)
            return round > 0;
        Shift(guided, deepest->point.normal * (deepest->depth - restingDepth));
    }
    return true;
}

void PhysicsWorld::Shift(ColliderProxy& guided, Vec3 way) {
    Transform& transform = *guided.body->transform;
    transform.SetPosition(transform.Position() + way);
    // The next round tests the collision object, not the transform, so the change can't wait.
    CatchUp();
}

void PhysicsWorld::MoveFreeBodies(float seconds) {
    bool anyAwake = false;
    for (Body* body : bodies) {
        const bool isFree = body->kind == Body::Kind::Free;
        if (body->freeMotion && !(isFree && body->freeMotion->Fits(movers)))
            body->freeMotion.reset();
        if (!isFree) {
            // Forces on a body that isn't free are dropped, or they would pile up and act once it
            // becomes free.
            body->force = body->torque = {};
            continue;
        }
        if (!body->freeMotion)
            body->freeMotion = std::make_unique<FreeMotion>(*body, movers, simulation->world);
        body->freeMotion->ReadBody();
        anyAwake |= body->freeMotion->isActive();
    }
    // While all free bodies sleep, `movedUnsimulated` keeps its entries and their flags, and
    // Bullet gets the bounds when one is awake again.
    if (!anyAwake)
        return;
    for (ColliderProxy* proxy : movedUnsimulated) {
        proxy->hasMovedUnsimulated = false;
        simulation->world.updateSingleAabb(&proxy->object);
    }
    movedUnsimulated.clear();
    // With 0 substeps Bullet advances by exactly `seconds` in one go, without dividing or saving
    // up time itself.
    simulation->world.stepSimulation(seconds, 0);
    for (Body* body : bodies)
        if (body->freeMotion)
            body->freeMotion->WriteBody();
}

bool PhysicsWorld::IsAwakeAndFree(const ColliderProxy& proxy) {
    return proxy.body && proxy.body->freeMotion && proxy.body->freeMotion->isActive();
}

void PhysicsWorld::FindMeetings(ColliderProxy& mover) {
    // With movers 7 and 10, the pair is skipped when 10 is the mover and tested when 7 is. A
    // collider without a body is never a mover, so its partner tests it.
    for (ColliderProxy* other : Near(mover.bounds, mover.meets)) {
        // Of two that have a body, the older one looks after the pair.
        if (other->body && (other->body == mover.body || other->id < mover.id))
            continue;
        if (!mover.collider.trigger && !other->collider.trigger)
            FindContact(mover, *other);
        else if (narrowphase.Deepest(mover.object, other->object))
            meetings.AddTrigger(mover, *other);
    }
}

void PhysicsWorld::FindContact(ColliderProxy& a, ColliderProxy& b) {
    if (IsWallFor(a, b) || IsWallFor(b, a))
        return;
    const bool anyFree = a.HasBodyOfKind(Body::Kind::Free) || b.HasBodyOfKind(Body::Kind::Free);
    const bool anyGuided = a.HasBodyOfKind(Body::Kind::Guided) || b.HasBodyOfKind(Body::Kind::Guided);
    // Without a guided body, a pair gets a shape test only if a free body is awake or is met by
    // something that moves. One that sleeps on still ground costs no more than these checks.
    const bool isPushed = anyFree && (a.IsMoving() || b.IsMoving());
    if (!anyGuided && !isPushed && !IsAwakeAndFree(a) && !IsAwakeAndFree(b))
        return;
    const std::optional<Penetration> overlap = narrowphase.Deepest(a.object, b.object, anyFree ? restingGap : 0);
    if (!overlap)
        return;
    meetings.AddContact(a, b, overlap->point);
    // Both directions are tried. A moving collider that Bullet doesn't drive wakes the free body
    // it touches, which takes effect in the next step because this one has already been simulated.
    // Pairs that are both simulated are left to Bullet.
    for (const auto& [pushed, pusher] : {std::pair(&a, &b), std::pair(&b, &a)})
        if (pushed->body && pushed->body->freeMotion && pusher->IsMoving() && !pusher->body->freeMotion)
            pushed->body->freeMotion->activate();
}
