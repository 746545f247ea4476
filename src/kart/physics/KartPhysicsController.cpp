/*
 * Moves a kart by a velocity kept here, in two halves per step with the move of the body between
 * them. The first half reads the wheels, adds gravity and works out a target position and
 * rotation; the final move corrects that target against walls and ground and hands it to the body.
 * The second half applies road surface, engine, grip and speed limit to the velocity that the next
 * step will use, then records the pose and raises events. Contacts and bumps change the same
 * velocity from outside this sequence. The cached axes must be refreshed after each change of
 * rotation, because nearly all the forces are split along them.
 */
#include "kart/physics/KartPhysicsController.h"

#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/KartResetController.h"
#include "kart/physics/KartSpeedPenalty.h"
#include "kart/physics/PartHelper.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/physics/WheelController.h"
#include "net/game/InterpolateData.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"

#include <algorithm>
#include <cmath>

namespace {

// Indices into `wheels`, so the order set up in the data must match. Swapping left and right would
// turn the ground normal upside down.
enum Wheel { frontRight, frontLeft, backRight, backLeft };

/// Grip is given for a step of this rate.
constexpr float gripStepsPerSecond = 50;
/// From this speed on a step is long enough to carry a kart through thin things.
constexpr float sweepSpeed = 60;
// Measured from the hit back along the travel, not along the wall's normal.
constexpr float sweepClearance = 2.3f;
/// How far a kart may dip into the ground, from where its wheels still find it and lift it out.
constexpr float deepestDip = 0.1f;
/// The cosine of the steepest slope, seen from the kart, that it can drive on to from ground that carries it.
constexpr float leastSlopeCosine = 0.6f;
/// Seconds in which a bumped kart cannot be bumped again.
constexpr float bumpTime = 0.6f;

// Turns a sum of squared speeds into the reported figure: 20000 gives the root of 10000, which is
// 100. The fraction is dropped.
int DistanceFrom(float squaredSpeeds) {
    return static_cast<int>(std::sqrt(0.5f * squaredSpeeds));
}

} // namespace

Event<Ref<KartPhysicsController>> KartPhysicsController::OnSuddenStop;
Event<bool, Ref<MultiplayerCar>> KartPhysicsController::OnLocalGroundStateChanged;
Event<Ref<KartPhysicsController>, const Contact&> KartPhysicsController::OnWallCollision;

void KartPhysicsController::Describe(Description<KartPhysicsController>& d) {
    d.Field("wheels", &KartPhysicsController::wheels);
    d.Field("enviroRaycastLayers", &KartPhysicsController::enviroRaycastLayers);
    d.Field("collisionResetTime", &KartPhysicsController::collisionResetTime);
}

void KartPhysicsController::OnCreate() {
    rb = Get<Body>();
    physicsSettings = Get<KartPhysicsSettings>();
    driftController = Get<DriftController>();
    multiplayerCar = InChildren<MultiplayerCar>();
    // May be absent; each use checks for it.
    interpolate = Get<InterpolateData>();
    kartLayer = Layer::Named("player");
    // Comes last and fills the old pose and the cached axes, so that the first step doesn't work
    // with zeros.
    ResetInterpolation();
}

void KartPhysicsController::UpdateValues() {
    const Quat rotation = transform->Rotation();
    transformRight = rotation * Vec3::right;
    transformUp = rotation * Vec3::up;
    transformForward = rotation * Vec3::forward;
}

void KartPhysicsController::Reset() {
    velocity = {};
    collisionVelocity = {};
}

// The platform may have turned the kart, so the axes are taken anew before the rest of the step
// uses them.
void KartPhysicsController::RideMovingGround() {
    if (movingGround.Carry(*transform))
        UpdateValues();
}

// The first half of a step

void KartPhysicsController::DoPhysicsStep(float dt) {
    // Has to come first, since the choice between ground and air below rests on `grounded`.
    ReadWheels();

    // Added with its own sign. On the ground groundNormal is still that of the last grounded step,
    // because AlignToGround runs later; before the first it is zero, and gravity then acts
    // straight along the vertical.
    const float gravity = KartPhysicsSettings::Gravity * physicsSettings->GetGravityMultiplier();
    // On a slope half of gravity's slant presses the kart to the road instead of pulling it downhill.
    if (grounded)
        velocity += Normalise(Vec3::up + groundNormal) * gravity * dt;
    else
        velocity.y += gravity * physicsSettings->AirGravityMultiplier() * dt;

    // A kart that lands on another would push it through the road.
    if (grounded)
        collisionVelocity -= avgGroundNormal * std::min(0.0f, Dot(collisionVelocity, avgGroundNormal));

    // The bump's push is added beside the velocity, so it moves the kart without being gripped,
    // limited or counted as speed.
    positionTo = transform->Position() + velocity * dt + collisionVelocity * dt;
    currentSteering = engineRunning ? physicsSettings->GetSteering(grounded) * dt : 0;

    if (grounded) {
        AlignToGround();
        KeepAboveGround(gravity, dt);
    } else {
        LevelInAir(dt);
    }
    // Multiplied on the right, so the turn is about the kart's own up axis. It must follow the
    // branches above, as both assign finalRotation afresh.
    finalRotation = Normalise(finalRotation * AngleAxis(currentSteering, Vec3::up));

    // Fades per step, whatever dt is. A push of 10 falls below the root of 5, about 2.24, after 30
    // steps and then ends.
    collisionVelocity *= 0.95f;
    if (SquaredLength(collisionVelocity) < 5)
        collisionVelocity = {};
}

// With no wheel on the ground the averages keep their last values, so they may be used only while
// `grounded` is true.
void KartPhysicsController::ReadWheels() {
    groundedTires = 0;
    Vec3 normalSum, pointSum;
    for (const Ref<WheelController>& wheel : wheels) {
        if (!wheel->IsGrounded())
            continue;
        ++groundedTires;
        normalSum += wheel->wheelData.hitInfo.normal;
        pointSum += wheel->wheelData.hitInfo.point;
    }
    grounded = groundedTires > 0;
    if (grounded) {
        avgGroundNormal = Normalise(normalSum);
        avgPosition = pointSum / static_cast<float>(groundedTires);
    }
}

void KartPhysicsController::AlignToGround() {
    // This normal comes from the plane across the four wheel points, while avgGroundNormal
    // averages the surfaces under the grounded wheels. The plane counts for 70 percent when all
    // four touch, otherwise for half.
    tireNormal = GetGroundNormal();
    groundNormal = Normalise(Lerp(avgGroundNormal, tireNormal, groundedTires == 4 ? 0.7f : 0.5f));

    const Quat rotation = transform->Rotation();
    // The forward axis is built from the kart's own right, so the target changes the tilt and
    // keeps the heading.
    const Quat target = LookRotation(Cross(transformRight, groundNormal), groundNormal);
    // One tyre gives 0.44, two give 0.63, four give 1, so a kart hanging over an edge tilts more
    // slowly.
    const float footing = Lerp(0.25f, 1.0f, static_cast<float>(groundedTires) / 4);
    // The share grows with the error: on four tyres, 10 degrees off turns a tenth of the way, and
    // 50 degrees or more turns half. Small bumps are thereby smoothed out.
    finalRotation = Slerp(rotation, target, footing * 0.5f * Clamp01(Angle(rotation, target) / 50));
}

void KartPhysicsController::KeepAboveGround(float gravity, float dt) {
    constexpr float hard = KartPhysicsSettings::HardHitDistance;
    constexpr float smooth = KartPhysicsSettings::SmoothHitDistance;
    // Measured for the target position, not the present one, from the averaged contact point along
    // the ground normal.
    const float height = Dot(positionTo - avgPosition, groundNormal);
    const float rising = Dot(velocity, groundNormal);

    if (height < hard) {
        if (rising < 0)
            velocity -= groundNormal * rising;
        // Lifts by a small capped amount per step, so a kart that is too low rises gently instead
        // of jumping to the hard distance.
        const Vec3 clear = positionTo + groundNormal * (hard - height);
        positionTo = MoveTowards(positionTo, clear, std::abs(gravity * dt * 0.08f));
    } else if (height < smooth) {
        const float stiffness = 2 * physicsSettings->GetRawAcceleration();
        const float depth = (smooth - height) / smooth;
        // A spring that starts from nothing at the smooth distance, less a damping by the rising
        // speed. With stiffness * dt = 1 and a depth of 0.5, a rise of 1 gives 0.25 - 0.4 = -0.15
        // and is damped; a rise of 2 gives -0.55, which is below -0.35 and is left alone.
        const float push = depth * depth * dt * stiffness - 0.4f * rising;
        // A kart that leaves the ground fast is jumping, and isn't held back.
        if (push > -0.35f * stiffness * dt)
            velocity += groundNormal * push;
    }
}

void KartPhysicsController::LevelInAir(float dt) {
    const Vec3 heading = Normalise(Vec3{transformForward.x, 0, transformForward.z});
    finalRotation = Slerp(transform->Rotation(), LookRotation(heading, Vec3::up), dt * 0.8f);
}

Vec3 KartPhysicsController::WheelPoint(int wheel) const {
    return wheels[static_cast<std::size_t>(wheel)]->wheelData.hitInfo.point;
}

// Adds the back-to-front lines of the left and right wheels, so that one uneven wheel doesn't
// decide alone.
Vec3 KartPhysicsController::GetGroundForward() const {
    return Normalise((WheelPoint(frontLeft) - WheelPoint(backLeft)) + (WheelPoint(frontRight) - WheelPoint(backRight)));
}

Vec3 KartPhysicsController::GetGroundNormal() const {
    const Vec3 right =
        (WheelPoint(frontRight) - WheelPoint(frontLeft)) + (WheelPoint(backRight) - WheelPoint(backLeft));
    // The minus makes the normal point up: right (1, 0, 0) crossed with forward (0, 0, 1) is (0,
    // -1, 0).
    return Cross(-Normalise(right), GetGroundForward());
}

// The move

void KartPhysicsController::DoFinalMove() {
    // The speed is the one stored by the last UpdateVelocity. The sweep must come before
    // StopAtGround, which tests the position that the sweep may have changed.
    if (velocityMagnitude > sweepSpeed)
        SweepAhead();
    StopAtGround();
    // Before the start the kart stays in place but still takes the rotation, so it can settle to
    // the slope of the grid.
    rb->MoveTo(engineRunning ? positionTo + aiTightFollow : transform->Position(), finalRotation);
    UpdateValues();
}

void KartPhysicsController::DoFinalMoveSimple() {
    StopAtGround();
    rb->SetPose(positionTo, finalRotation);
    UpdateValues();
}

void KartPhysicsController::SweepAhead() {
    // The line starts at the hit collider but has the length and direction of the kart's own move.
    const Vec3 from = physicsSettings->hitCollider->transform->Position();
    const Vec3 travel = positionTo - transform->Position();
    if (const std::optional<Hit> hit = Physics::Segment(from, from + travel, enviroRaycastLayers)) {
        velocity *= 0.5f;
        // If the wall is nearer than the clearance, this target lies behind the kart and moves it
        // back.
        positionTo = hit->point - Normalise(travel) * sweepClearance;
    }
}

// The wheels only reach so far: in a long fall, or into a steep ramp, one step would carry them beyond the ground.
void KartPhysicsController::StopAtGround() {
    // The first wheel stands for all of them: it lends its length and its ground test, while the
    // line itself runs through the kart's own position.
    const WheelController& wheel = *wheels.front();
    const Vec3 from = transform->Position() + transformUp * wheel.length;
    // Ending the line a dip above the target lets the kart sink by that much before anything is
    // corrected.
    const Vec3 to = positionTo + transformUp * deepestDip;
    const std::optional<WheelController::Ground> ground = wheel.GroundBetween(from, to);
    if (!ground)
        return;
    const Vec3 normal = ground->plane.normal;
    const float depth = ground->plane.Distance(to);
    // 0.6 is a slope of about 53 degrees against the kart's up axis. Ground with `carries` set is
    // treated as road however steep it is.
    if (!ground->carries && Dot(normal, transformUp) < leastSlopeCosine) {
        // Clear of it, so that the next step finds it again.
        positionTo -= normal * (depth - deepestDip);
        return HitWall(normal);
    }
    // The depth is negative below the plane, so this lifts. On flat ground at 0, a target of -0.5
    // is tested at -0.4 and ends at -0.1, just the allowed dip. Speed away from the ground is
    // kept.
    positionTo -= normal * depth;
    velocity -= normal * std::min(0.0f, Dot(velocity, normal));
    // Else its nose would stay buried in a ramp, where the front wheels find nothing to turn it by.
    finalRotation = Slerp(finalRotation, FromTo(transformUp, normal) * finalRotation, 0.5f);
}

// The second half of a step

void KartPhysicsController::ManualFixedUpdate(float dt) {
    // Compares squares, so the loss needed depends on the speed: from 40 down to 19 counts (1600 -
    // 361 = 1239), from 40 to 20 does not, and below about 34.6 not even a full stop does.
    const bool stoppedHard = SquaredLength(oldVelocity) - SquaredLength(velocity) > 1200;
    // A fall that ends takes away much vertical speed, which must not pass for a crash.
    const bool landed = std::abs(oldVelocity.y) - std::abs(velocity.y) >= 15;
    if (stoppedHard && !landed)
        OnSuddenStop.Raise(this);
    oldVelocity = velocity;

    // Comes before the forces, since acceleration, grip and top speed all read the traction that
    // is updated here.
    UpdateMultipliers(dt);
    if (engineRunning)
        Accelerate(dt);
    ApplyGrip(dt);
    LimitSpeed(dt);
    UpdateVelocity();
    // Until the start just the part along the kart's up axis is left, so it can settle on its
    // wheels but not roll away.
    if (!engineRunning)
        velocity -= Project(velocity, transformRight) + Project(velocity, transformForward);

    UpdateCollisionState(dt);
    RecordPose();
    AnnounceGroundState();
    if (physicsSettings->IsOwnKart()) {
        CountDistances();
        ScoreDriftChallenge();
    }
}

void KartPhysicsController::UpdateMultipliers(float dt) {
    traction.Update(wheels, *physicsSettings, dt);
    MaterialCameraShake = traction.cameraShake;

    const auto onPlatform = std::ranges::find_if(
        wheels, [](const Ref<WheelController>& wheel) { return wheel->IsGrounded() && wheel->wheelData.isDynamic; });
    // One grounded wheel on a moving object is enough. Without one an empty reference is passed,
    // so the kart is no longer carried.
    movingGround.StandOn(onPlatform == wheels.end() ? Ref<Transform>{} : (*onPlatform)->wheelData.dynamicRoot);

    if (traction.touchesResetSurface && physicsSettings->IsOwnKart())
        GetComponentCached<KartResetController>()->ResetToTrack();
}

void KartPhysicsController::Accelerate(float dt) {
    const KartPhysicsSettings& settings = *physicsSettings;
    velocity += transformForward * settings.GetAcceleration(grounded) * dt * traction.roadAccelerationMultiplier;
    if (settings.SidestepInput != 0) {
        // Four parts sideways and one part forward. The side is already in this direction, which
        // is why the strength below is taken without its sign.
        const Vec3 direction = Normalise(Lerp(transformRight * Sign(settings.SidestepInput), transformForward, 0.2f));
        velocity += direction * std::abs(settings.GetSideStep(grounded)) * dt;
    }
}

// Takes away sideways speed. In a step of 0.02 seconds dt * 50 is 1, so on a road of 1 a slide
// below the limit vanishes at once, while a larger one loses only its friction share and goes on
// as a slide. On a road of 0.5 the small slide loses a quarter per step.
void KartPhysicsController::ApplyGrip(float dt) {
    const float road = traction.roadFrictionMultiplier;
    const float slide = Dot(velocity, transformRight);
    float removed = slide * physicsSettings->GetFriction(grounded);
    if (grounded) {
        if (std::abs(slide) < KartPhysicsSettings::FrictionLimit * physicsSettings->GetMaxSpeed())
            removed = slide;
        // On the ground the road's grip counts twice.
        removed *= road;
        traction.WearOffOverrideSurface(dt);
    }
    velocity -= transformRight * removed * dt * gripStepsPerSecond * road;
}

// Until the kart has first touched ground there is no plane to measure along. Later, in the air,
// the last ground's normal serves.
void KartPhysicsController::LimitSpeed(float dt) {
    if (groundNormal == Vec3{})
        return;
    // Penalties multiply: two of 0.8 leave 0.64 of the top speed.
    float limit = GetMaxSpeed();
    for (const Ref<KartSpeedPenalty>& penalty : speedPenalties)
        if (penalty)
            limit *= penalty->CurrentSpeedMultiplier();

    // Speed along the normal is left out, so the limit doesn't brake falls and jumps.
    const Vec3 vertical = Project(velocity, groundNormal);
    const Vec3 alongGround = velocity - vertical;
    const float speed = Length(alongGround);
    // Eases down instead of cutting: at 50 with a limit of 40, a step of 0.02 seconds removes 36
    // percent of the excess and leaves 46.4.
    if (speed > limit)
        velocity = Lerp(velocity, vertical + alongGround / speed * limit, 18 * dt);
}

void KartPhysicsController::UpdateVelocity() {
    velocityNormalized = Normalise(velocity);
    velocityMagnitude = Length(velocity) + 0.001f;
    sidewaysSpeedSigned = Dot(velocity, transformRight) / velocityMagnitude;
}

// Raises events on a change only. As previousGrounded starts as true, a kart that begins on the
// ground announces nothing.
void KartPhysicsController::AnnounceGroundState() {
    if (grounded == previousGrounded)
        return;
    previousGrounded = grounded;
    OnGroundStateChanged.Raise(grounded);
    if (physicsSettings->IsOwnKart())
        OnLocalGroundStateChanged.Raise(grounded, multiplayerCar);
    if (physicsSettings->AirGravityMultiplier() < 1)
        OnGlideStateChanged.Raise(!grounded);
}

// Speed and ground

float KartPhysicsController::GetMaxSpeed() const {
    // Leaves out the speed penalties, which LimitSpeed adds for itself, so GetSpeedT and HitWall
    // compare with the unpenalised speed.
    return physicsSettings->GetMaxSpeed() * GetRoadSpeedMultiplier() * physicsSettings->Parts().SpeedBonusFactor();
}

float KartPhysicsController::GetSpeedT() const {
    return Length(velocity) / GetMaxSpeed();
}

// The boost cancels the ground's slowdown by its share: a ground of 0.6 with a boost of 0.5 gives
// 0.8.
float KartPhysicsController::GetRoadSpeedMultiplier() const {
    return Lerp(traction.groundSpeedMultiplier, 1.0f, physicsSettings->GetOffroadBoostMultiplier());
}

// One such grounded wheel is enough; a wheel without a surface definition doesn't count.
bool KartPhysicsController::IsOffroad() const {
    return std::ranges::any_of(wheels, [](const Ref<WheelController>& wheel) {
        const Ref<SurfaceDef>& surface = wheel->wheelData.GetSurfaceDef();
        return wheel->IsGrounded() && surface && !surface->canStartDriftNormal;
    });
}

Ref<SurfaceDef> KartPhysicsController::GetOverrideSurface() const {
    return traction.currentOverrideSurface;
}

void KartPhysicsController::AddSpeedPenalty(Ref<KartSpeedPenalty> penalty) {
    speedPenalties.push_back(penalty);
    penalty->StartEffect(this);
    penalty->OnPenaltyEnd.Add(this, &KartPhysicsController::RemoveSpeedPenalty);
}

// Destroys the penalty, so nobody may use it afterwards. It must not be reached from
// CurrentSpeedMultiplier, since LimitSpeed is walking through this list at that time.
void KartPhysicsController::RemoveSpeedPenalty(Ref<KartSpeedPenalty> penalty) {
    std::erase(speedPenalties, penalty);
    penalty->Destroy();
}

// Walls and bumps

void KartPhysicsController::OnContact(Phase phase, const Contact& contact) {
    // Everything outside the kart layer counts as a wall here, the ground included; HitWall tells
    // them apart by the normal.
    const bool isWall = contact.other->object->GetLayer() != kartLayer;
    for (const ContactPoint& point : contact.points) {
        if (isWall) {
            HitWall(point.normal);
            if (phase == Phase::Enter)
                OnWallCollision.Raise(this, contact);
        }
        colliding = true;
        // Each contact restarts the time, so a kart that scrapes along a wall stays colliding
        // until collisionResetTime after the last touch.
        collisionTimer = 0;
    }
    // The engine has just pushed the body out of the wall: that is where the kart is to be drawn.
    oldPosition = transform->Position();
    if (interpolate && isWall)
        interpolate->interpolatePositionTo = oldPosition;
}

// Removes the speed into the surface and keeps the rest, so the kart slides along it. One that
// already moves away is left alone.
void KartPhysicsController::HitWall(Vec3 normal) {
    if (Dot(velocity, normal) > 0)
        return;
    const Vec3 intoWall = Project(velocity, normal);
    velocity -= intoWall;

    const float topSpeed = GetMaxSpeed();
    // True if the surface is more than 60 degrees from the kart's up axis, so touching the road
    // costs no extra speed.
    const bool isUpright = std::abs(Dot(transformUp, normal)) < 0.5f;
    // The harder the hit, the greater the loss: at half the top speed into the wall the factor is
    // 0.745, at a mere graze 0.99. Slow karts are spared, so that they can get away from a wall.
    if (isUpright && Length(velocity) > KartPhysicsSettings::CollisionPenaltyThreshold * topSpeed)
        velocity *= Lerp(0.99f, 0.5f, Length(intoWall) / topSpeed);
}

bool KartPhysicsController::IsCollisionEnabled() const {
    const Player* player = physicsSettings->GetPlayer();
    return !collidingKart && !(player && player->IsGhost);
}

// Replaces an earlier push instead of adding to it. An impact of 3 to the right and 4 backwards
// becomes 5 to the right, its full length.
void KartPhysicsController::ApplyCollisionImpact(Vec3 impact) {
    collidingKart = true;
    kartCollisionTimer = bumpTime;
    // Running into somebody shoves a kart aside; it never throws it backwards.
    if (Dot(impact, transformForward) < 0)
        impact = transformRight * Sign(Dot(impact, transformRight)) * Length(impact);
    velocity *= 0.9f;
    collisionVelocity = impact;
}

void KartPhysicsController::ApplyCollisionImpact2(Vec3 impact) {
    collidingKart = true;
    kartCollisionTimer = bumpTime;
    // The impact is subtracted here, so its direction is opposite to what ApplyCollisionImpact
    // takes, and a backward push is not turned aside.
    velocity = velocity * 0.9f - impact;
}

// The two times run in opposite ways: the one for bumps counts down from bumpTime, the one for
// contacts counts up to collisionResetTime.
void KartPhysicsController::UpdateCollisionState(float dt) {
    if (collidingKart) {
        kartCollisionTimer -= dt;
        collidingKart = kartCollisionTimer > 0;
    }
    if (colliding) {
        collisionTimer += dt;
        colliding = collisionTimer < collisionResetTime;
    }
}

// Records

void KartPhysicsController::RecordPose() {
    // Must run after the move: the drawn kart then travels from the previous pose, or from where a
    // contact left it, to this one.
    const Vec3 position = transform->Position();
    const Quat rotation = transform->Rotation();
    if (interpolate) {
        interpolate->interpolatePositionFrom = oldPosition;
        interpolate->interpolateRotationFrom = oldRotation;
        interpolate->interpolatePositionTo = position;
        interpolate->interpolateRotationTo = rotation;
    }
    oldPosition = position;
    oldRotation = rotation;
}

// The reset comes first, so that both ends of the recorded stretch are the present pose.
void KartPhysicsController::InitInterpolation() {
    ResetInterpolation();
    RecordPose();
}

void KartPhysicsController::ResetInterpolation() {
    oldPosition = transform->Position();
    oldRotation = transform->Rotation();
    UpdateValues();
}

void KartPhysicsController::CountDistances() {
    const float squaredSpeed = SquaredLength(velocity);
    // Added once per step without dt, so the totals depend on the step rate as well as on the
    // speed.
    distanceDriven += squaredSpeed;
    // Exactly 0 is meant; the slightest steering left over in a step excludes it.
    if (currentSteering == 0)
        distanceDrivenNoSteer += squaredSpeed;
    if (driftController->IsDrifting())
        distanceDrifted += squaredSpeed;
}

int KartPhysicsController::GetDistanceDriven() const {
    return DistanceFrom(distanceDriven);
}

int KartPhysicsController::GetDistanceDrifted() const {
    return DistanceFrom(distanceDrifted);
}

int KartPhysicsController::GetDistanceDrivenNoSteer() const {
    return DistanceFrom(distanceDrivenNoSteer);
}

void KartPhysicsController::ScoreDriftChallenge() {
    if (GameManager::gameType != GameType::DRIFT_CHALLENGE || !driftController->IsDrifting())
        return;
    // Adds from 0 to 4 per step with four wheels, one for each on a challenge surface, so a drift
    // fully inside the zone scores fastest.
    const auto scoring = std::ranges::count_if(
        wheels, [](const Ref<WheelController>& wheel) { return wheel->wheelData.isDriftChallenge; });
    RaceController::Instance()->AddChallengeTime(static_cast<float>(scoring), GameType::DRIFT_CHALLENGE);
}
