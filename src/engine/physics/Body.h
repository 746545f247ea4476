#pragma once

#include "engine/scene/SceneObject.h"

#include <memory>
#include <optional>

class FreeMotion;

/// Makes the colliders on its object and below one thing that moves, and that triggers notice.
class Body : public Component {
public:
    enum class Kind {
        /// Falls, tumbles and answers to forces: props.
        Free,
        /// Goes where the game puts it, and nothing moves it.
        Placed,
        /// Like Placed, but each step pushes it out of solid colliders, except those on its own layer and free bodies.
        /// It is for the game to take the speed out.
        Guided,
    };

    static void Describe(Description<Body>& d);

    Body();
    ~Body() override;

    void OnEnable() override;
    void OnDisable() override;

    /// Puts it there, whatever lies between, as setting its transform does.
    void SetPose(Vec3 position, Quat rotation);
    /// The same at first; but a guided body that has passed through a wall on the way is brought back by the step.
    void MoveTo(Vec3 position, Quat rotation);

    /// Both act on a free body during the next step.
    void AddForce(Vec3 newtons) { force += newtons; }
    void AddTorque(Vec3 newtonMetres) { torque += newtonMetres; }

    Kind kind = Kind::Free;
    float mass = 1;
    /// Of a free body, in metres and radians a second; on the others they do nothing.
    Vec3 velocity, angularVelocity;

private:
    friend class FreeMotion;
    friend class PhysicsWorld;

    struct Travel {
        Vec3 from, to;
    };

    void ReassignColliders();
    /// Where the moves of this step began. A body whose transform was set since has come from nowhere.
    Vec3 CameFrom() const;

    Vec3 force, torque;
    std::optional<Travel> travel;
    std::unique_ptr<FreeMotion> freeMotion;
};
