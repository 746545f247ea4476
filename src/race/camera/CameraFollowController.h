#pragma once

#include "engine/base/Event.h"
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include "kart/physics/BoostType.h"
#include "race/camera/CameraReactions.h"
#include "race/camera/SpectatorShots.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class Camera;
class CameraPathHelper;
class InterpolateData;
class KartPhysicsController;
class Particles;

/// The one camera of a race. It flies the intro's runs, follows the player's kart, carries it back after a reset and
/// shows it from around once the race is over. It moves in fixed steps, like the karts, and is drawn between them.
class CameraFollowController : public Component {
public:
    enum class CameraMode {
        FOLLOW,
        ORB,
        PATH,
        SPECTATE_FOLLOW,
        SPECTATE_TRACK,
        LOOK_AT_PLAYER,
        STARTING_RACE,
        CUSTOMIZATION
    };

    static void Describe(Description<CameraFollowController>& d);
    /// Empty outside races.
    static const Ref<CameraFollowController>& Instance() { return instance; }

    void OnCreate() override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnLateFrame() override;

    void SetTarget(const Ref<SceneObject>& newTarget);
    /// A ghost is followed like any other kart.
    void SetGhostCamera(bool) {}

    /// With `firstInit` the camera cuts to the run instead of being drawn on its way there.
    void SetPath(const Ref<CameraPathHelper>& newPath, float time, bool firstInit);
    void SetOrbit();
    void SetStarting(bool setPosition);
    void SetFollow();
    void SetCustomization();
    /// Shows the kart in changing shots until `SetFollow` or `SetStarting`.
    void SetSpectate();
    /// Flies to where the kart is to be put back, and puts it there on arrival. `dir` is the way of the track.
    void InitReset(Vec3 resetToPos, Quat resetToRot, Vec3 dir);

    CameraMode CurrentMode() const { return currentMode; }

    static inline Event<> OnResetDone;

    Ref<Camera> cam;
    bool isReseting = false;
    /// The side to which the picture rolls with the device.
    float MirrorMulti = -1;

    /// Its y is the height of the point above the kart that is looked at.
    Vec3 targetOffset{0, 1, 0};
    /// From that point: y up, z along the camera's own view. `startingOffset` glides to it at the start.
    Vec3 offset{0, 0.6f, -4.1f};
    Vec3 startingOffset{0, 1, -5.7f};
    Vec3 customizationOffset{1.349976f, 1.392099f, 3.81189f};
    Vec3 customizationRotation{1.349976f, 1.392099f, 3.81189f};
    /// Degrees of roll when the kart slides wholly sideways.
    float driftRotateAngle = 12;
    /// How fast position and rotation follow, a second.
    float stickiness = 28;
    float rotationSpeed = 8;
    /// From 0, looking where the kart does, to 1, looking at it.
    float forwardLookLerp = 0.7f;
    float normalFOV = 55;
    float boostFOV = 70;
    float resetTime = 1;
    std::vector<CameraMode> spectatorCameraModes;
    Ref<Particles> speedParticles;
    CameraReactions reactions;
    SpectatorShots spectator;

private:
    struct Pose {
        Vec3 position;
        Quat rotation;
    };

    void Move(float dt);
    void Follow(float dt);
    Vec3 FollowOffset(float dt);
    bool GlideFromStart(float dt);
    float Roll(float dt);
    void Orbit(float dt);
    Pose OrbitStart() const;
    void Sweep(float dt);
    void FlyPath(float dt);
    void FlyToReset(float dt);
    void FinishReset();
    void SetSmoothing(bool on);
    void PickSpectatorMode();
    void BeginShot(CameraMode mode);

    Vec3 LookPoint(Vec3 kartPosition) const { return kartPosition + Vec3::up * targetOffset.y; }
    /// Behind and above, as the camera is turned now.
    Vec3 Behind(Vec3 by) const;
    Vec3 StartPosition() const;
    Quat StartRotation() const;
    void UpdateInterpolation(bool instant);

    bool IsBoosting() const;
    void OnBoostStart(BoostType type);
    void OnBoostUpdate(float intensity) { boostIntensity = intensity; }
    void OnBoostEnd(BoostType type);
    void CheckDamageShake(std::uint32_t shooterID, std::uint32_t targetID, const std::string& weaponID);
    void CheckExplosionShake(Vec3 position);
    void OnSuddenStop(const Ref<KartPhysicsController>& kart);

    static inline Ref<CameraFollowController> instance;

    Ref<Transform> target;
    Ref<InterpolateData> targetSteps;
    Ref<KartPhysicsController> physicsController;
    Ref<InterpolateData> ownSteps;
    Pose oldPose;

    CameraMode currentMode = CameraMode::PATH;
    bool useTiltCam = false;
    bool startingInterval = false;
    float sidewaysLerp = 0;
    float orbTimer = 0;

    Ref<CameraPathHelper> pathHelper;
    float pathTimer = 0;
    float pathTime = 2.5f;

    bool spectating = false;
    float spectateTimer = 0;

    float resetTimer = 0;
    Pose resetFrom, resetTo, kartReset;

    float boostIntensity = 0;
    /// How many boosts of each type are running.
    std::array<int, static_cast<int>(BoostType::NONE) + 1> boosting{};
};
