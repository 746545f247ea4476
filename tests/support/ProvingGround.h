#pragma once

#include "engine/physics/Collider.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"

#include <string_view>

class SceneReferences;

/// The parts of a kart that tests look at most.
struct TestKart {
    Vec3 Position() const { return object->transform->Position(); }
    /// Along the ground.
    float Speed() const { return Length(physics->velocity.WithY(0)); }
    /// Starts the engine, and sends the kart straight ahead at this speed.
    void Launch(float speed) const;

    Ref<SceneObject> object;
    Ref<KartPhysicsController> physics;
    Ref<KartPhysicsSettings> settings;
    Ref<DriftController> drift;
    Ref<KartBoostController> boosts;
    Ref<KartBatteryController> battery;
};

/// A bare place to drive race karts without models, in a game that has begun: no intro, camera or display. Its track
/// runs along the z axis unless it is given another, and its race is on from the start.
class ProvingGround {
public:
    ProvingGround();

    /// A slab whose top lies at the height of `centre`.
    static Ref<BoxCollider> AddGround(Vec3 centre, Vec2 size, std::string_view surface = "Asphalt");
    static Ref<BoxCollider> AddBox(std::string_view layer, Vec3 centre, Vec3 size, bool trigger = false);

    /// The player's kart, which follows touches and keys.
    static TestKart AddOwnKart(Vec3 position = {}, float heading = 0);
    /// A computer driver's kart without the driver: full throttle, and whatever steering the test sets.
    static TestKart AddRival(Vec3 position, float heading = 0);

    void SetTrack(std::vector<Vec3> centreLine, bool loops) const;

    Ref<SceneReferences> references;
};
