#include "race/camera/CameraFollowController.h"

#include "core/actions/Easing.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "net/game/GameHelper.h"
#include "net/game/InterpolateData.h"
#include "net/game/MyInterpolateController.h"
#include "net/room/Player.h"
#include "presentation/effects/ParticleManager.h"
#include "race/camera/CameraPathHelper.h"
#include "race/camera/CameraPositionsGenerator.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"
#include "ui/settings/SettingsManager.h"
#include "weapons/core/DamageController.h"

#include <algorithm>

namespace {

constexpr float secondsPerShot = 8;
constexpr float orbitSeconds = 1.5f;
constexpr Vec3 orbitStartOffset{4, 2, 1};
constexpr float leastRollSpeed = 10;

void Record(InterpolateData& steps, Vec3 fromPosition, Quat fromRotation, const Transform& to) {
    steps.interpolatePositionFrom = fromPosition;
    steps.interpolateRotationFrom = fromRotation;
    steps.interpolatePositionTo = to.Position();
    steps.interpolateRotationTo = to.Rotation();
}

} // namespace

void CameraFollowController::Describe(Description<CameraFollowController>& d) {
    d.Field("targetOffset", &CameraFollowController::targetOffset);
    d.Field("offset", &CameraFollowController::offset);
    d.Field("startingOffset", &CameraFollowController::startingOffset);
    d.Field("customizationOffset", &CameraFollowController::customizationOffset);
    d.Field("customizationRotation", &CameraFollowController::customizationRotation);
    d.Field("driftRotateAngle", &CameraFollowController::driftRotateAngle);
    d.Field("stickiness", &CameraFollowController::stickiness);
    d.Field("rotationSpeed", &CameraFollowController::rotationSpeed);
    d.Field("forwardLookLerp", &CameraFollowController::forwardLookLerp);
    d.Field("normalFOV", &CameraFollowController::normalFOV);
    d.Field("boostFOV", &CameraFollowController::boostFOV);
    d.Field("resetTime", &CameraFollowController::resetTime);
    d.Field("spectatorCameraModes", &CameraFollowController::spectatorCameraModes);
    d.Field("speedParticles", &CameraFollowController::speedParticles, Mark::Required);
    d.Field("reactions", &CameraFollowController::reactions);
    d.Field("spectator", &CameraFollowController::spectator);
}

void CameraFollowController::OnCreate() {
    instance = this;
    cam = InChildren<Camera>();
    ownSteps = Get<InterpolateData>();
    RaceController::OnRaceStart.Add(this, &CameraFollowController::SetFollow);
    DamageController::OnTakeDamage.Add(this, &CameraFollowController::CheckDamageShake);
    KartPhysicsController::OnSuddenStop.Add(this, &CameraFollowController::OnSuddenStop);
    ParticleManager::ShakeOnExplosion.Add(this, &CameraFollowController::CheckExplosionShake);
}

void CameraFollowController::OnStart() {
    UpdateInterpolation(true);
    if (const Setting* control = SettingsManager::GetSetting("CONTROL_TYPE"))
        useTiltCam =
            control->IsSelected("SETTINGS_OPTIONS_CONTROL_TYPE_TILT_CAM") && GameManager::gameType != GameType::GHOST;
    if (const Setting* shake = SettingsManager::GetSetting("CAMERA_SHAKE"))
        reactions.SetShakeOption(shake->CurrentSelection());
}

void CameraFollowController::OnFixedStep() {
    const float dt = Time::Delta();
    if (isReseting) {
        FlyToReset(dt);
        return;
    }
    if (spectating && (spectateTimer += dt) >= secondsPerShot) {
        spectateTimer = 0;
        PickSpectatorMode();
        return;
    }
    if (currentMode == CameraMode::PATH)
        FlyPath(dt);
    else if (target)
        Move(dt);
    UpdateInterpolation(false);
}

void CameraFollowController::OnLateFrame() {
    cam->fieldOfView = Lerp(cam->fieldOfView, Lerp(normalFOV, boostFOV, boostIntensity), Time::Delta() * 4);
    speedParticles->startColor = Lerp(Color::black, Color::white, boostIntensity);
    if (IsBoosting())
        speedParticles->Emit(Random::looks.Int(0, 3));
}

void CameraFollowController::SetTarget(const Ref<SceneObject>& newTarget) {
    if (target) {
        KartBoostController& boosts = *target->Get<KartBoostController>();
        boosts.OnBoostStart.Remove(this, &CameraFollowController::OnBoostStart);
        boosts.OnBoostUpdate.Remove(this, &CameraFollowController::OnBoostUpdate);
        boosts.OnBoostEnd.Remove(this, &CameraFollowController::OnBoostEnd);
    }
    target = newTarget->transform;
    targetSteps = newTarget->Get<InterpolateData>();
    physicsController = newTarget->Get<KartPhysicsController>();
    spectator.SetKart(*newTarget);

    KartBoostController& boosts = *newTarget->Get<KartBoostController>();
    boosts.OnBoostStart.Add(this, &CameraFollowController::OnBoostStart);
    boosts.OnBoostUpdate.Add(this, &CameraFollowController::OnBoostUpdate);
    boosts.OnBoostEnd.Add(this, &CameraFollowController::OnBoostEnd);
}

void CameraFollowController::SetPath(const Ref<CameraPathHelper>& newPath, float time, bool firstInit) {
    currentMode = CameraMode::PATH;
    pathHelper = newPath;
    pathTimer = 0;
    pathTime = time;
    transform->SetPosition(pathHelper->GetPosition(0));
    transform->LookAt(pathHelper->GetLookTarget(0));
    UpdateInterpolation(firstInit);
}

void CameraFollowController::SetOrbit() {
    Log::Warning("set camera orbit");
    currentMode = CameraMode::ORB;
    if (!target)
        return;
    const Pose start = OrbitStart();
    transform->SetPose(start.position, start.rotation);
    orbTimer += Time::FixedStep();
    UpdateInterpolation(true);
}

void CameraFollowController::SetStarting(bool setPosition) {
    currentMode = CameraMode::STARTING_RACE;
    spectating = false;
    if (!setPosition)
        return;
    if (!target) {
        Log::Error("target is null (CameraFollowController.SetFollow()), " + RaceController::Whereabouts());
        return;
    }
    // The place depends on the view and the view on the place, so both need some rounds to settle.
    for (int round = 0; round < 20; ++round) {
        transform->SetPosition(StartPosition());
        transform->SetRotation(StartRotation());
    }
    UpdateInterpolation(true);
}

void CameraFollowController::SetFollow() {
    currentMode = CameraMode::FOLLOW;
    spectating = false;
    startingInterval = true;
}

void CameraFollowController::SetCustomization() {
    currentMode = CameraMode::CUSTOMIZATION;
    if (target)
        transform->SetPosition(target->Position() + customizationOffset);
}

void CameraFollowController::SetSpectate() {
    spectating = true;
    spectateTimer = 0;
    // At first the driver's face, with the line behind it.
    if (std::ranges::find(spectatorCameraModes, CameraMode::LOOK_AT_PLAYER) != spectatorCameraModes.end())
        BeginShot(CameraMode::LOOK_AT_PLAYER);
    else
        PickSpectatorMode();
}

void CameraFollowController::InitReset(Vec3 resetToPos, Quat resetToRot, Vec3 dir) {
    isReseting = true;
    resetTimer = 0;
    kartReset = {resetToPos, resetToRot};
    resetFrom = {transform->Position(), transform->Rotation()};

    // It arrives higher than it follows, and settles as the kart drives off.
    const Vec3 lookPoint = LookPoint(resetToPos);
    const Vec3 view = Normalise(dir - Vec3::up * offset.y);
    resetTo.position = lookPoint + view * offset.z + Vec3::up * (targetOffset.y + offset.y);
    resetTo.rotation = LookRotation(lookPoint - resetTo.position);
    SetSmoothing(false);
}

void CameraFollowController::Move(float dt) {
    switch (currentMode) {
    case CameraMode::FOLLOW:
        Follow(dt);
        break;
    case CameraMode::ORB:
        Orbit(dt);
        break;
    case CameraMode::SPECTATE_FOLLOW:
        Sweep(dt);
        break;
    case CameraMode::SPECTATE_TRACK:
        spectator.StepRoadside(*transform, Get<CameraPositionsGenerator>()->positions, dt);
        break;
    case CameraMode::LOOK_AT_PLAYER:
        spectator.StepFromAhead(*transform, dt);
        break;
    case CameraMode::CUSTOMIZATION:
        transform->SetPose(target->Position() + customizationOffset, Quat::FromEuler(customizationRotation));
        break;
    case CameraMode::PATH:
    case CameraMode::STARTING_RACE:
        break;
    }
}

void CameraFollowController::Follow(float dt) {
    reactions.Step(*physicsController, IsBoosting(), dt);

    const Vec3 lookPoint = LookPoint(targetSteps->interpolatePositionTo);
    const Vec3 lowered = transform->Position() - Vec3::up * reactions.Dip();
    const Vec3 position =
        Lerp(lowered, lookPoint + FollowOffset(dt), (stickiness - reactions.AccelerationDelay()) * dt);

    const Vec3 view = Lerp(target->Forward(), Normalise(lookPoint - position), forwardLookLerp);
    const Quat wanted = LookRotation(view) * Quat::FromEuler(0, 0, Roll(dt) + reactions.Shake());
    transform->SetPose(position, Slerp(transform->Rotation(), wanted, rotationSpeed * dt));
}

Vec3 CameraFollowController::FollowOffset(float dt) {
    startingInterval = startingInterval && GlideFromStart(dt);
    return Behind(startingInterval ? startingOffset : offset.WithZ(offset.z + reactions.SuddenStopOffset()));
}

bool CameraFollowController::GlideFromStart(float dt) {
    const bool isTooHigh = startingOffset.y > offset.y;
    const bool isTooFar = startingOffset.z < offset.z;
    if (isTooHigh)
        startingOffset.y -= dt;
    if (isTooFar)
        startingOffset.z += 4 * dt;
    return isTooHigh || isTooFar;
}

float CameraFollowController::Roll(float dt) {
    const bool isFast = SquaredLength(physicsController->velocity) > Square(leastRollSpeed);
    sidewaysLerp = Lerp(sidewaysLerp, isFast ? physicsController->sidewaysSpeedSigned : 0, dt * 8);
    return useTiltCam ? MirrorMulti * Input::Gravity().x * 90 : sidewaysLerp * driftRotateAngle;
}

void CameraFollowController::Orbit(float dt) {
    orbTimer += dt;
    const float share = orbTimer / orbitSeconds;
    const Pose start = OrbitStart();
    transform->SetPose(Lerp(start.position, StartPosition(), share), Slerp(start.rotation, StartRotation(), share));
}

CameraFollowController::Pose CameraFollowController::OrbitStart() const {
    const Vec3 beside = target->DirectionToWorld(orbitStartOffset);
    return {target->Position() + beside, LookRotation(-beside)};
}

void CameraFollowController::Sweep(float dt) {
    const Vec3 lookPoint = LookPoint(targetSteps->interpolatePositionTo);
    const Vec3 view = target->DirectionToWorld(spectator.SweepDirection(spectateTimer));
    const Vec3 wanted = lookPoint + view * (offset.z * 1.5f) + Vec3::up * offset.y;
    transform->SetPosition(Lerp(transform->Position(), wanted, stickiness * dt));
    transform->LookAt(lookPoint);
}

void CameraFollowController::FlyPath(float dt) {
    if (!pathHelper)
        return;
    pathTimer += dt;
    const float t = Clamp01(pathTimer / pathTime);
    CameraPathHelper::Chase(*transform, pathHelper->GetPosition(t), pathHelper->GetLookTarget(t), dt);
}

void CameraFollowController::FlyToReset(float dt) {
    if (resetTimer >= resetTime) {
        FinishReset();
        return;
    }
    const float eased = Tessaly::Easing::SineInOut(resetTimer / resetTime);
    transform->SetPose(Lerp(resetFrom.position, resetTo.position, eased),
                       Lerp(resetFrom.rotation, resetTo.rotation, eased));
    resetTimer += dt;
}

void CameraFollowController::FinishReset() {
    isReseting = false;
    SetSmoothing(true);
    if (target) {
        target->SetPose(kartReset.position, kartReset.rotation);
        Record(*targetSteps, kartReset.position, kartReset.rotation, *target);
        physicsController->ResetInterpolation();
        physicsController->Reset();
    }
    OnResetDone.Raise();
    UpdateInterpolation(true);
}

void CameraFollowController::SetSmoothing(bool on) {
    // The podium switches this camera off, and the kart drives on behind it.
    const Ref<MyInterpolateController> own = InChildren<MyInterpolateController>(Inactive::Include);
    own->SetEnabled(on);
    // Else the picture would keep the lag of its last frame all through the flight.
    own->transform->SetLocalPose(Vec3::zero, Quat::identity, Vec3::one);
    if (target)
        target->InChildren<MyInterpolateController>(Inactive::Include)->SetEnabled(on);
}

void CameraFollowController::PickSpectatorMode() {
    std::vector<CameraMode> others = spectatorCameraModes;
    std::erase(others, currentMode);
    BeginShot(others.empty() ? currentMode : others[Random::looks.Int(0, static_cast<int>(others.size()))]);
}

void CameraFollowController::BeginShot(CameraMode mode) {
    currentMode = mode;
    if (currentMode == CameraMode::LOOK_AT_PLAYER)
        spectator.BeginFromAhead(*transform);
    else if (currentMode == CameraMode::SPECTATE_TRACK)
        spectator.BeginRoadside();
    else if (currentMode == CameraMode::SPECTATE_FOLLOW)
        spectator.BeginSweep();
}

Vec3 CameraFollowController::Behind(Vec3 by) const {
    return transform->Forward() * by.z + Vec3::up * by.y;
}

Vec3 CameraFollowController::StartPosition() const {
    return LookPoint(target->Position()) + Behind(startingOffset);
}

Quat CameraFollowController::StartRotation() const {
    const Vec3 atKart = Normalise(LookPoint(target->Position()) - transform->Position());
    return LookRotation(Lerp(target->Forward(), atKart + Vec3::up * 0.1f, forwardLookLerp));
}

void CameraFollowController::UpdateInterpolation(bool instant) {
    const Pose now{transform->Position(), transform->Rotation()};
    const Pose from = instant ? now : oldPose;
    Record(*ownSteps, from.position, from.rotation, *transform);
    oldPose = now;
}

bool CameraFollowController::IsBoosting() const {
    return std::ranges::any_of(boosting, [](int running) { return running > 0; });
}

void CameraFollowController::OnBoostStart(BoostType type) {
    ++boosting.at(static_cast<int>(type));
}

void CameraFollowController::OnBoostEnd(BoostType type) {
    int& running = boosting.at(static_cast<int>(type));
    running = std::max(running - 1, 0);
    if (!IsBoosting())
        boostIntensity = 0;
}

void CameraFollowController::CheckDamageShake(std::uint32_t, std::uint32_t targetID, const std::string&) {
    if (targetID == GameHelper::Instance()->GetPlayer()->ID)
        reactions.OnDamage();
}

void CameraFollowController::CheckExplosionShake(Vec3 position) {
    reactions.OnExplosion(Distance(position, transform->Position()));
}

void CameraFollowController::OnSuddenStop(const Ref<KartPhysicsController>& kart) {
    if (kart == physicsController)
        reactions.OnSuddenStop(-offset.z);
}
