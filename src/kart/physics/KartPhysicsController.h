#pragma once

#include "core/ExtendedBehaviour.h"
#include "engine/base/Event.h"
#include "engine/math/Quat.h"
#include "kart/physics/KartTraction.h"
#include "kart/physics/MovingGround.h"

#include <vector>

class Body;
class DriftController;
class InterpolateData;
class KartPhysicsSettings;
class KartSpeedPenalty;
class MultiplayerCar;

/// The arcade motion model of one kart. It keeps a velocity of its own and tells the kart's body where to go; the
/// engine only keeps that body out of walls. KartCollisionManager steps it.
class KartPhysicsController : public ExtendedBehaviour {
public:
    static void Describe(Description<KartPhysicsController>& d);

    void OnCreate() override;
    void OnContact(Phase phase, const Contact& contact) override;

    /// Follows the platform that the kart stands on, if any; comes before the wheels probe.
    void RideMovingGround();
    /// First half of a step: gravity, and the pose that the kart heads for.
    void DoPhysicsStep(float dt);
    /// Puts the body there.
    void DoFinalMove();
    /// The same without regard to walls or the start signal, for the twin that predicts a remote kart.
    void DoFinalMoveSimple();
    /// Second half of a step: the velocity for the next one, and the events.
    void ManualFixedUpdate(float dt);

    /// Caches the kart's axes.
    void UpdateValues();
    void UpdateMultipliers(float dt);
    /// Takes direction, speed and sideways share from the velocity.
    void UpdateVelocity();
    void UpdateCollisionState(float dt);

    void StartEngine() { engineRunning = true; }
    bool IsEngineRunning() const { return engineRunning; }
    /// Brings the kart to a standstill.
    void Reset();

    Vec3 GetVelocity() const { return velocity; }
    void SetVelocity(Vec3 value) { velocity = value; }
    Vec3 GetOldVelocity() const { return oldVelocity; }
    float GetVelocityMagnitude() const { return velocityMagnitude; }
    float GetSidewaysSpeed() const { return sidewaysSpeedSigned; }
    Vec3 GetPositionTo() const { return positionTo; }
    void SetPositionTo(Vec3 value) { positionTo = value; }
    void SetAiTightFollow(Vec3 offset) { aiTightFollow = offset; }

    float GetMaxSpeed() const;
    float GetSpeedT() const;
    float GetRoadSpeedMultiplier() const;
    float GetRoadAccelerationMultiplier() const { return traction.roadAccelerationMultiplier; }

    bool IsGrounded() const { return grounded; }
    int GroundedTireCount() const { return groundedTires; }
    bool IsOffroad() const;
    Vec3 GetGroundNormal() const;
    Vec3 GetGroundForward() const;
    bool HasOverrideSurface() const { return traction.overrideSurface; }
    Ref<SurfaceDef> GetOverrideSurface() const;

    /// Touched a wall or another kart within the last half second.
    bool IsColliding() const { return colliding; }
    /// May be bumped by another kart.
    bool IsCollisionEnabled() const;
    void ApplyCollisionImpact(Vec3 impact);
    /// A bump that goes into the velocity itself instead of fading beside it.
    void ApplyCollisionImpact2(Vec3 impact);

    void AddSpeedPenalty(Ref<KartSpeedPenalty> penalty);
    void RemoveSpeedPenalty(Ref<KartSpeedPenalty> penalty);

    int GetDistanceDriven() const;
    int GetDistanceDrifted() const;
    int GetDistanceDrivenNoSteer() const;

    /// For a kart that was just placed on the grid.
    void InitInterpolation();
    /// For a kart that was put somewhere else, so that it isn't drawn on its way there.
    void ResetInterpolation();

    static Event<Ref<KartPhysicsController>> OnSuddenStop;
    static Event<bool, Ref<MultiplayerCar>> OnLocalGroundStateChanged;
    static Event<Ref<KartPhysicsController>, const Contact&> OnWallCollision;
    Event<bool> OnGroundStateChanged;
    /// Only raised for karts that fall more slowly than others.
    Event<bool> OnGlideStateChanged;

    /// Front right, front left, back right, back left.
    std::vector<Ref<WheelController>> wheels;
    /// What a very fast kart must not pass through.
    LayerMask enviroRaycastLayers;
    float collisionResetTime = 0.5f;

    Ref<Body> rb;
    Ref<KartPhysicsSettings> physicsSettings;
    Ref<DriftController> driftController;
    Ref<MultiplayerCar> multiplayerCar;

    Vec3 velocity;
    Vec3 velocityNormalized;
    /// The speed plus a thousandth, so that it can be divided by.
    float velocityMagnitude = 0;
    /// The share of the motion that goes to the kart's right, -1 to 1.
    float sidewaysSpeedSigned = 0;
    /// The fading push of the last bump.
    Vec3 collisionVelocity;
    /// Degrees turned in this step.
    float currentSteering = 0;
    bool grounded = true;
    /// Of the last step on the ground; zero before the first.
    Vec3 groundNormal;
    Vec3 tireNormal{0, 1, 0};
    Vec3 transformUp, transformRight, transformForward;
    float MaterialCameraShake = 0;

private:
    void ReadWheels();
    void AlignToGround();
    void KeepAboveGround(float gravity, float dt);
    void LevelInAir(float dt);
    void SweepAhead();
    void StopAtGround();
    void Accelerate(float dt);
    void ApplyGrip(float dt);
    void LimitSpeed(float dt);
    void HitWall(Vec3 normal);
    void RecordPose();
    void AnnounceGroundState();
    void CountDistances();
    void ScoreDriftChallenge();
    Vec3 WheelPoint(int wheel) const;

    Ref<InterpolateData> interpolate;
    Layer kartLayer{};
    KartTraction traction;
    MovingGround movingGround;
    std::vector<Ref<KartSpeedPenalty>> speedPenalties;

    bool engineRunning = false;
    Vec3 positionTo, aiTightFollow;
    Quat finalRotation;
    Vec3 oldPosition, oldVelocity;
    Quat oldRotation;

    bool previousGrounded = true;
    int groundedTires = 0;
    Vec3 avgGroundNormal{0, 1, 0};
    Vec3 avgPosition;

    bool colliding = false;
    float collisionTimer = 0;
    bool collidingKart = false;
    float kartCollisionTimer = 0;

    // Sums of squared speeds, not metres: quests and records are measured in these.
    float distanceDriven = 0;
    float distanceDrifted = 0;
    float distanceDrivenNoSteer = 0;
};
