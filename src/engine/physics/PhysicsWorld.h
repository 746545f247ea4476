#pragma once

#include "engine/math/Shapes.h"
#include "engine/physics/Meetings.h"
#include "engine/physics/Narrowphase.h"
#include "engine/physics/Physics.h"

#include <memory>
#include <vector>

class Body;
class ColliderIndex;
class ColliderProxy;
class Simulation;

/// All colliders and bodies that are switched on. Bullet simulates only free bodies, and only while one is awake;
/// triggers, contacts and guided bodies are worked out here, starting from the few colliders that have a body.
class PhysicsWorld {
public:
    PhysicsWorld();
    ~PhysicsWorld();

    static PhysicsWorld& Current() { return *current; }
    static std::unique_ptr<PhysicsWorld> current;

    void Step(float seconds);
    std::optional<Hit> Cast(Vec3 from, Vec3 to, LayerMask layers, Triggers triggers);
    int Overlap(Vec3 centre, float radius, LayerMask layers, Triggers triggers, std::span<Ref<Collider>> found);

    void Add(Body& body);
    void Remove(Body& body);

    // For proxies.
    std::uint64_t NextId() { return ++lastId; }
    void NoteChange(ColliderProxy& proxy) { changed.push_back(&proxy); }
    void Assign(ColliderProxy& proxy, Body* body);
    /// Lets it be found where it now is.
    void Place(ColliderProxy& proxy);
    /// Ends all use of its shape.
    void Withdraw(ColliderProxy& proxy);
    void Remove(ColliderProxy& proxy, bool hasNotedChange);

private:
    void CatchUp();
    /// Oldest first; it holds until the next call.
    std::vector<ColliderProxy*>& Near(const Box& bounds, LayerMask layers);

    void KeepOutOfWalls(ColliderProxy& guided);
    bool SlideAlongWalls(ColliderProxy& guided, Vec3 from, std::span<ColliderProxy* const> walls);
    bool PushOutOfWalls(ColliderProxy& guided, std::span<ColliderProxy* const> walls);
    void Shift(ColliderProxy& guided, Vec3 way);

    void MoveFreeBodies(float seconds);
    void FindMeetings(ColliderProxy& mover);
    void FindContact(ColliderProxy& a, ColliderProxy& b);
    static bool IsAwakeAndFree(const ColliderProxy& proxy);

    std::unique_ptr<Simulation> simulation;
    std::unique_ptr<ColliderIndex> index;
    Narrowphase narrowphase;
    Meetings meetings;
    std::uint64_t lastId = 0;
    std::vector<Body*> bodies;
    /// The colliders that have a body, oldest first.
    std::vector<ColliderProxy*> movers;
    std::vector<ColliderProxy*> changed;
    /// Bullet is told where they are when it next has something to simulate.
    std::vector<ColliderProxy*> movedUnsimulated;
    std::vector<ColliderProxy*> near;
};
