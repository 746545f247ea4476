#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include "kart/physics/BoostType.h"

#include <vector>

class DriftController;
class KartAIController;
class KartDef;
class KartPhysicsController;
class KartPhysicsSettings;
class KartShaker;
class KartVisibilityController;
class TireVisualController;

/// Makes a kart's model follow its body, and adds what is only seen: the lean into drifts, steering tyres, wheelies,
/// hit animations and the squash of a landing. KartUpdateController steps it.
class KartVisualController : public Component {
public:
    enum class AnimationType { SPIN, FLIP, WOBBLE };

    static void Describe(Description<KartVisualController>& d);

    void OnDestroy() override;

    void Init();
    void ManualFixedUpdate();
    void ManualLateUpdate();

    // A hit that nobody sees is dropped.
    void SpinAnimation() { StartAnimation(AnimationType::SPIN); }
    void FlipAnimation() { StartAnimation(AnimationType::FLIP); }
    void WobbleAnimation(int direction);

    void SetWheelie(BoostEffect effect);
    float WheelieAngle() const;
    /// The steering that tyres and driver show, -1 to 1. For a computer driver it is calmer than the real one.
    float ShownSteering() const;
    /// The middle of the four tyres.
    Vec3 GetTirePosition() const;

    /// Front right, front left, rear right, rear left.
    std::vector<Ref<TireVisualController>> tireVisuals;
    float maxSteeringAngle = 45;
    float animationLength = 0.6f;
    float landingTime = 0.32f;
    Curve landingCurve;

private:
    void OnDriftStart();
    void OnGroundStateChanged(bool grounded);

    bool AreTiresSeen() const;
    void FollowBody(float step);
    void UpdateLean(float step);
    void UpdateTires(float step);
    bool StartAnimation(AnimationType type);
    void UpdateAnimation(float step);
    void UpdateLanding();

    Ref<KartDef> kartDef;
    Ref<Transform> visualRoot;
    Ref<KartPhysicsController> kartPhysics;
    Ref<KartPhysicsSettings> physicsSettings;
    Ref<DriftController> driftController;
    Ref<KartVisibilityController> kartVisibility;
    Ref<KartAIController> kartAI;
    Ref<KartShaker> kartShaker;
    bool init = false;
    bool isMe = false;

    // The visual root's local pose at the last two steps.
    Quat rotationFrom, rotationTo;
    Vec3 positionFrom, positionTo;
    Quat smoothedRotation;
    float yRot = 0;
    float minDriftAngle = 0;

    float wheelieFrom = 0, wheelieTo = 0;
    double wheelieStart = 0;

    bool animate = false;
    AnimationType animationType = AnimationType::SPIN;
    float animationTimer = 0;
    int animationDirection = 1;
    Quat animateRotation;
    Vec3 animateOffset;

    bool animateLanding = false;
    float landingTimer = 0;
};
