#include "race/camera/CameraReactions.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"

#include <algorithm>

namespace {

constexpr float damageShakeDuration = 0.75f;
constexpr float crashRushSpeed = 12;
constexpr float crashReturnSpeed = 2;

} // namespace

void CameraReactions::Describe(Description<CameraReactions>& d) {
    d.Field("shakeOptions", &CameraReactions::shakeOptions);
    d.Field("boostShakePercentage", &CameraReactions::boostShakePercentage);
    d.Field("damageShakePercentage", &CameraReactions::damageShakePercentage);
    d.Field("explosionShakeRadius", &CameraReactions::explosionShakeRadius);
    d.Field("explosionShakeMagnitude", &CameraReactions::explosionShakeMagnitude);
    d.Field("explosionShakeDuration", &CameraReactions::explosionShakeDuration);
    d.Field("maxDipAmount", &CameraReactions::maxDipAmount);
    d.Field("maxAccelerationDelay", &CameraReactions::maxAccelerationDelay);
    d.Field("recovery", &CameraReactions::recovery);
    d.Field("stopMinOffsetZ", &CameraReactions::stopMinOffsetZ);
}

void CameraReactions::SetShakeOption(int choice) {
    shakeAmount = choice >= 0 && choice < std::ssize(shakeOptions) ? shakeOptions[choice] : 0;
}

void CameraReactions::Step(const KartPhysicsController& kart, bool boosting, float dt) {
    if (shakeAmount == 0)
        return;
    if (suddenStop)
        StepCrash(dt);
    dipping = StepDip(kart.grounded, dt);
    StepLag(boosting, dt);
    StepShake(kart.MaterialCameraShake, boosting);
}

void CameraReactions::OnDamage() {
    damageShakeEnd = Time::Now() + damageShakeDuration;
}

void CameraReactions::OnExplosion(float distance) {
    if (distance >= explosionShakeRadius)
        return;
    explosionShakeEnd = Time::Now() + explosionShakeDuration;
    explosionShakePercentage = std::min(explosionShakeMagnitude * 1000 / Square(distance), 15.0f) + 1;
}

void CameraReactions::OnSuddenStop(float followDistance) {
    suddenStop = true;
    suddenStopReach = followDistance - stopMinOffsetZ;
}

void CameraReactions::StepCrash(float dt) {
    if (!backFromCrash) {
        suddenStopOffset += crashRushSpeed * dt;
        backFromCrash = suddenStopOffset >= suddenStopReach;
        return;
    }
    suddenStopOffset -= crashReturnSpeed * dt;
    if (suddenStopOffset <= 0) {
        suddenStopOffset = 0;
        suddenStop = backFromCrash = false;
    }
}

// After a landing the dip grows while the time in the air runs down; where they meet, both fall to zero together.
bool CameraReactions::StepDip(bool grounded, float dt) {
    if (!grounded) {
        if (dipAmount > 0)
            airTime = dipAmount = 0;
        airTime += dt;
        return false;
    }
    airTime = Clamp(airTime, 0.0f, maxDipAmount);
    if (airTime == 0)
        return false;

    if (airTime <= dipAmount) {
        dipAmount -= dt;
        airTime = dipAmount;
    } else {
        dipAmount += dt;
        airTime -= dt;
    }
    return true;
}

void CameraReactions::StepLag(bool boosting, float dt) {
    if (boosting)
        accelerationDelay = maxAccelerationDelay;
    else if (accelerationDelay > 0)
        accelerationDelay =
            std::max(accelerationDelay - dt * maxAccelerationDelay / static_cast<float>(recovery), 0.0f);
}

void CameraReactions::StepShake(float groundShake, bool boosting) {
    shakeToggle = !shakeToggle;
    if (!shakeToggle) {
        shakeAmount = -shakeAmount;
        shake = 0;
        return;
    }
    float factor = Time::Now() < damageShakeEnd ? damageShakePercentage : 0;
    if (boosting)
        factor = std::max(factor, boostShakePercentage);
    if (Time::Now() < explosionShakeEnd)
        factor = explosionShakePercentage;
    shake = std::max(factor, groundShake) * shakeAmount;
}
