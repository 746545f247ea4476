/*
 * Works out the pose of a kart's model at each fixed step and draws a blend of the last two poses
 * in each frame. The fixed step smooths the body's rotation, adds lean, hit animation and wheelie,
 * then steers and spins the tyres. Events from physics and drifting only set timers and angles,
 * which the steps use up later. Init has to come first, with the tyres already in tireVisuals,
 * because the steps use the references it collects.
 */
#include "presentation/karts/KartVisualController.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "presentation/karts/KartShaker.h"
#include "presentation/karts/KartVisibilityController.h"
#include "presentation/karts/TireVisualController.h"
#include "race/ai/KartAIController.h"
#include "race/core/RaceController.h"

namespace {

constexpr float wheelieSeconds = 0.25f;
constexpr float mostLean = 30;
// A full turn takes 3 metres, which fits a tyre with a radius of about 0.48 metres.
constexpr float tireDegreesAMetre = 120;

/// What a hit animation adds to the model's pose.
struct HitPose {
    Quat rotation;
    float height = 0;
};

// Half a sine wave: 35 degrees and a height of 0.8 at t = 0.5, and nothing at either end. The sign
// of direction picks the side.
HitPose Wobble(float t, int direction) {
    const float swing = std::sin(t * pi);
    return {AngleAxis(swing * static_cast<float>(direction) * 35, Vec3::forward), swing * 0.8f};
}

HitPose Flip(float t) {
    const float arc = std::sin(t * pi);
    // Runs from 0 to 1 but faster at first: at t = 0.5 it is about 0.6, so some 217 of the 360
    // degrees are done. The flip starts and ends at a full turn, so the model doesn't jump.
    const float turned = (t + std::sin(t * pi / 2)) * 0.5f;
    return {AngleAxis(arc * 40, Vec3::up) * AngleAxis((1 - turned) * -360, Vec3::right), arc * 2.7f};
}

HitPose Spin(float t) {
    // Pitch swings through one full wave in the first 80 percent and roll through one in the last
    // 80 percent, so they overlap. Each is 0 where it begins and ends.
    const float pitch = t <= 0.8f ? std::sin(t / 0.8f * 2 * pi) * 35 : 0;
    const float roll = t > 0.2f ? std::sin((t - 0.2f) / 0.8f * 2 * pi) * 35 : 0;
    // Counts down from a full turn and slows towards the end: about 105 degrees are left at t =
    // 0.5.
    const float yaw = (1 - std::sin(t * pi / 2)) * 360;
    return {AngleAxis(roll, Vec3::forward) * AngleAxis(pitch, Vec3::right) * AngleAxis(yaw, Vec3::up),
            std::sin(t * pi) * 0.5f};
}

float WheelieOf(BoostEffect effect) {
    switch (effect) {
    case BoostEffect::SMALL:
        return 10;
    case BoostEffect::MEDIUM:
        return 17.5f;
    case BoostEffect::LARGE:
        return 25;
    // Any other effect brings the nose back down.
    default:
        return 0;
    }
}

} // namespace

void KartVisualController::Describe(Description<KartVisualController>& d) {
    d.Field("maxSteeringAngle", &KartVisualController::maxSteeringAngle);
    d.Field("animationLength", &KartVisualController::animationLength);
    d.Field("landingTime", &KartVisualController::landingTime);
    d.Field("landingCurve", &KartVisualController::landingCurve);
}

void KartVisualController::Init() {
    kartDef = InChildren<KartDef>();
    // The flag is set only once a KartDef is found, so Init can be called again until the model is
    // there.
    if (!kartDef || std::exchange(init, true))
        return;
    visualRoot = kartDef->visualRoot;
    kartPhysics = Get<KartPhysicsController>();
    physicsSettings = Get<KartPhysicsSettings>();
    driftController = Get<DriftController>();
    kartVisibility = InChildren<KartVisibilityController>();
    kartAI = InChildren<KartAIController>();
    kartShaker = InChildren<KartShaker>();
    isMe = InChildren<MultiplayerCar>()->GetPlayer()->IsMe;

    kartPhysics->OnGroundStateChanged.Add(this, &KartVisualController::OnGroundStateChanged);
    driftController->OnDriftStart.Add(this, &KartVisualController::OnDriftStart);
    // Begun anywhere else, the model would swing round on the grid.
    smoothedRotation = transform->Rotation();
    for (const Ref<TireVisualController>& tire : tireVisuals)
        tire->Init();
}

void KartVisualController::OnDestroy() {
    // Empty if Init never got as far as subscribing.
    if (kartPhysics)
        kartPhysics->OnGroundStateChanged.Remove(this, &KartVisualController::OnGroundStateChanged);
    if (driftController)
        driftController->OnDriftStart.Remove(this, &KartVisualController::OnDriftStart);
}

void KartVisualController::OnDriftStart() {
    // A head start for the lean, in degrees, while the sideways speed is still building up.
    // UpdateLean lets it fade.
    minDriftAngle = 7;
}

void KartVisualController::OnGroundStateChanged(bool grounded) {
    if (!grounded)
        return;
    animateLanding = true;
    // A new touchdown restarts a squash that is still running.
    landingTimer = 0;
}

// Distance matters only while racing; before and after, the tyres of far karts move too.
bool KartVisualController::AreTiresSeen() const {
    const Ref<RaceController>& race = RaceController::Instance();
    return kartVisibility->playerDistance < KartVisibilityController::detailDistance || !race ||
           race->raceState != RaceState::RACE;
}

void KartVisualController::ManualFixedUpdate() {
    const float step = Time::FixedStep();
    if (AreTiresSeen())
        for (const Ref<TireVisualController>& tire : tireVisuals)
            tire->ManualFixedUpdate(step);
    // Comes before UpdateAnimation, so it uses the hit pose left by the step before.
    FollowBody(step);
    UpdateTires(step);
    if (animate)
        UpdateAnimation(step);
    if (kartShaker)
        kartShaker->ShakeKart();
}

void KartVisualController::FollowBody(float step) {
    if (isMe)
        kartDef->transform->SetLocalPose(Vec3::zero, Quat::identity, kartDef->transform->LocalScale());
    // Closes a fixed share of the gap at each step: 0.7 of it with a step of 0.02 seconds.
    smoothedRotation = Slerp(smoothedRotation, transform->Rotation(), step * 35);
    // Relative to the body: the model between them still stands where the last frame drew it, and would add jitter.
    Quat local = Inverse(transform->Rotation()) * smoothedRotation;

    // The last target becomes the start of the next blend, so ManualLateUpdate moves on from where
    // it arrived.
    rotationFrom = rotationTo;
    if (isMe) {
        UpdateLean(step);
        // For the player's own kart the lean replaces the yaw left by the smoothing; pitch and
        // roll stay.
        local = Quat::FromEuler(local.Euler().WithY(yRot));
        // UpdateTires measures the slide from this transform, which would otherwise still hold the
        // blend of the last frame.
        visualRoot->SetLocalRotation(rotationFrom);
    }
    rotationTo = local * animateRotation;

    positionFrom = positionTo;
    positionTo = animateOffset;
    if (const float wheelie = WheelieAngle(); wheelie > 0) {
        rotationTo *= AngleAxis(-wheelie, Vec3::right);
        // Lifts the model as it tips back, by 0.5 at 25 degrees. This replaces the height of a hit
        // animation while the wheelie lasts.
        positionTo.y = wheelie / 50;
    }
}

void KartVisualController::UpdateLean(float step) {
    minDriftAngle = Lerp(minDriftAngle, 0.0f, step);
    if (driftController->IsDrifting()) {
        const float sideways = kartPhysics->sidewaysSpeedSigned;
        // A sideways speed of 0.5 gives 15 degrees, or 22 with the full 7 of a fresh drift. From a
        // speed of 1 on the result stays at 30.
        const float lean = Clamp(minDriftAngle + std::abs(sideways) * mostLean, 0.0f, mostLean);
        yRot = Lerp(yRot, -Sign(sideways) * lean, step * 5);
    } else {
        // The lean goes quickly on the ground and is almost held in the air: with a step of 0.02
        // seconds, 12 percent against 0.3 percent of what is left.
        yRot = Lerp(yRot, 0.0f, step * (kartPhysics->grounded ? 6 : 0.15f));
    }
}

float KartVisualController::ShownSteering() const {
    return kartAI && kartAI->IsAIActive() ? kartAI->FakeSteering() : physicsSettings->SteerInput;
}

void KartVisualController::UpdateTires(float step) {
    // In a drift the front tyres point where the kart goes, not where its nose does.
    float slide = 0;
    if (driftController->IsDrifting()) {
        const Vec3 travel = kartPhysics->velocityNormalized;
        slide = Angle(visualRoot->Forward(), travel);
        // Angle gives no side, so the side is read from the travel against the kart's right, both
        // flattened to leave out slopes.
        if (Dot(kartPhysics->transformRight.XZ(), travel.XZ()) > 0)
            slide = -slide;
    }
    // With 45 degrees the limit is 67.5. Full steering with a slide of -30 would be 75 and is cut
    // to that, while a slide of 30 leaves 15.
    const float lock = 1.5f * maxSteeringAngle;
    const float steering = Clamp(ShownSteering() * maxSteeringAngle - slide, -lock, lock);
    tireVisuals.at(0)->SetSteering(steering);
    tireVisuals.at(1)->SetSteering(steering);

    // Only the forward part of the velocity turns the tyres, so a sideways slide doesn't, and
    // reversing turns them back. At 10 metres a second a step of 0.02 seconds gives 24 degrees.
    const float spin = step * Dot(kartPhysics->velocity, kartPhysics->transformForward) * tireDegreesAMetre;
    for (const Ref<TireVisualController>& tire : tireVisuals)
        tire->UpdateRotation(spin);
}

void KartVisualController::WobbleAnimation(int direction) {
    // The direction is kept only for a wobble that starts, so a dropped hit can't turn one that is
    // running.
    if (StartAnimation(AnimationType::WOBBLE))
        animationDirection = direction;
}

bool KartVisualController::StartAnimation(AnimationType type) {
    if (!kartVisibility || !kartVisibility->isVisible)
        return false;
    // A new hit replaces the one in progress and begins from the start.
    animate = true;
    animationType = type;
    animationTimer = 0;
    return true;
}

void KartVisualController::UpdateAnimation(float step) {
    animationTimer += step;
    animate = animationTimer < animationLength;
    const float t = animationTimer / animationLength;

    // In the step that reaches the end animate is already false, so this untouched pose is stored
    // and clears the last of the hit.
    HitPose pose;
    if (animate && animationType == AnimationType::WOBBLE)
        pose = Wobble(t, animationDirection);
    else if (animate)
        pose = animationType == AnimationType::FLIP ? Flip(t) : Spin(t);
    animateRotation = pose.rotation;
    animateOffset = Vec3::up * pose.height;
}

void KartVisualController::SetWheelie(BoostEffect effect) {
    // Must be read before the next two lines change what WheelieAngle works from. A new boost then
    // carries on from the angle shown now.
    wheelieFrom = WheelieAngle();
    wheelieTo = WheelieOf(effect);
    wheelieStart = Time::Now();
}

float KartVisualController::WheelieAngle() const {
    // Follows the clock, so steps and frames can both ask for it: from 0 to 25, it is 12.5 after
    // 0.125 seconds. The times are subtracted as doubles, before the cast could lose precision.
    return Lerp(wheelieFrom, wheelieTo, static_cast<float>(Time::Now() - wheelieStart) / wheelieSeconds);
}

void KartVisualController::ManualLateUpdate() {
    if (AreTiresSeen())
        for (const Ref<TireVisualController>& tire : tireVisuals)
            tire->ManualLateUpdate();

    // Blending between two finished steps keeps motion smooth when frames and steps don't
    // coincide, at the cost of drawing slightly behind the physics.
    const float fraction = Time::StepFraction();
    visualRoot->SetLocalRotation(Slerp(rotationFrom, rotationTo, fraction));
    visualRoot->SetLocalPosition(Lerp(positionFrom, positionTo, fraction));
    if (isMe && animateLanding)
        UpdateLanding();
}

void KartVisualController::UpdateLanding() {
    landingTimer += Time::Delta();
    animateLanding = landingTimer < landingTime;
    // Once the time is up the squash is 0, so the last call sets the scale back to exactly 1. In
    // between, a value of 1 gives a width of 1.13 and a height of 0.97.
    const float squash = animateLanding ? std::sin(landingCurve.At(landingTimer / landingTime) * 2 * pi) : 0;
    visualRoot->SetLocalScale({1 + 0.13f * squash, 1 - 0.03f * squash, 1});
}

Vec3 KartVisualController::GetTirePosition() const {
    Vec3 sum;
    for (const Ref<TireVisualController>& tire : tireVisuals)
        sum += tire->tireModel->Position();
    // The factor stands for a division by four, so the result is the middle only with exactly four
    // tyres.
    return sum * 0.25f;
}
