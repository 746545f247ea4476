#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Quat.h"

#include <vector>

class KartPhysicsController;
template<class T>
class Description;

/// How the following camera lets the player feel what happens to the kart: it shakes, dips after a landing, falls
/// behind in a boost and rushes up after a crash. The player's choice of no shake switches all of that off.
class CameraReactions {
public:
    static void Describe(Description<CameraReactions>& d);

    /// `choice` is that of the setting "CAMERA_SHAKE".
    void SetShakeOption(int choice);
    void Step(const KartPhysicsController& kart, bool boosting, float dt);

    void OnDamage();
    void OnExplosion(float distance);
    void OnSuddenStop(float followDistance);

    /// Metres by which the camera is lowered.
    float Dip() const { return dipping ? dipAmount : 0; }
    /// Metres by which it comes nearer.
    float SuddenStopOffset() const { return suddenStopOffset; }
    /// What it loses of its stickiness.
    float AccelerationDelay() const { return accelerationDelay; }
    /// Degrees of roll in this step: none in every other one, and to alternating sides.
    float Shake() const { return shake; }

    std::vector<float> shakeOptions{0, 1.5f, 2.25f, 3};
    float boostShakePercentage = 0.8f;
    float damageShakePercentage = 0.9f;
    float explosionShakeRadius = 50;
    float explosionShakeMagnitude = 2;
    float explosionShakeDuration = 0.1f;
    float maxDipAmount = 0.8f;
    float maxAccelerationDelay = 12;
    /// Seconds in which the camera catches up after a boost.
    int recovery = 2;
    /// The nearest that it comes after a crash.
    float stopMinOffsetZ = 2.5f;

private:
    void StepCrash(float dt);
    bool StepDip(bool grounded, float dt);
    void StepLag(bool boosting, float dt);
    void StepShake(float groundShake, bool boosting);

    float shakeAmount = 0;
    bool shakeToggle = true;
    float shake = 0;
    double damageShakeEnd = 0;
    double explosionShakeEnd = 0;
    float explosionShakePercentage = 0;

    float airTime = 0;
    float dipAmount = 0;
    bool dipping = false;

    float accelerationDelay = 0;

    bool suddenStop = false;
    bool backFromCrash = false;
    float suddenStopOffset = 0;
    float suddenStopReach = 0;
};
