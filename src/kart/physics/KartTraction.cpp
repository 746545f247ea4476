/*
 * Turns what the wheels touch into the kart's multipliers for speed, acceleration and grip. Update
 * sums one share per wheel and divides by four, then eases, sets or blends the results. A sticky
 * surface outlives the contact: Update starts its timer at a touch, WearOffOverrideSurface runs it
 * down, and later Updates read what is left to bring the grip back.
 */
#include "kart/physics/KartTraction.h"

#include "engine/math/Math.h"
#include "kart/data/KartStatsDef.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/physics/WheelController.h"

#include <algorithm>

namespace {

// The result is a blend weight: 0 leaves a multiplier at 1, 1 applies it in full. A multiplier of
// 0.6 felt at 0.5 becomes 0.8. Without stats the surface is felt in full.
float HowMuchIsFelt(const SurfaceDef& surface, const KartPhysicsSettings& settings) {
    if (!settings.KartStatsDef)
        return 1;
    return settings.KartStatsDef->GetSurfacePenalty(surface.surfaceID);
}

} // namespace

void KartTraction::Update(std::span<const Ref<WheelController>> wheels, const KartPhysicsSettings& settings, float dt) {
    cameraShake = 0;
    touchesResetSurface = false;
    float speedSum = 0, gripSum = 0, accelerationSum = 0;
    // Stays 0 once the wheels are off the oil, so that the grip grows back from nothing.
    float overrideGrip = 0;

    for (const Ref<WheelController>& wheel : wheels) {
        const Ref<SurfaceDef>& surface = wheel->wheelData.GetSurfaceDef();
        // A wheel in the air is neutral for speed and acceleration but adds no grip, so two wheels
        // up and two on plain ground give a grip of 0.5.
        if (!wheel->IsGrounded() || !surface) {
            speedSum += 1;
            accelerationSum += 1;
            gripSum += wheel->IsGrounded() ? 1 : 0;
            continue;
        }
        const float felt = HowMuchIsFelt(*surface, settings);
        speedSum += Lerp(1.0f, surface->speedMultiplier, felt);
        gripSum += Lerp(1.0f, surface->frictionMultiplier, felt);
        accelerationSum += Lerp(1.0f, surface->accelerationMultiplier, felt);
        cameraShake = std::max(cameraShake, surface->cameraShakeMultiplier);
        touchesResetSurface |= surface->surfaceID == SurfaceDef::SurfaceID::RESET;
        if (surface->overrideSurface) {
            overrideSurface = true;
            currentOverrideSurface = surface;
            overrideSurfaceTimer = surface->overrideSurfaceLength;
            overrideGrip = surface->frictionMultiplier;
        }
    }

    const float cancelled = settings.GetOffroadBoostMultiplier();
    // Only the speed eases towards its new value; acceleration and grip take theirs at once. With
    // dt 0.02 it closes 4% of the gap, so from 1 towards 0.5 the first step gives 0.98.
    groundSpeedMultiplier = Lerp(groundSpeedMultiplier, speedSum / 4, 2 * dt);
    roadAccelerationMultiplier = Lerp(accelerationSum / 4, 1.0f, cancelled);
    if (overrideSurface) {
        // Runs from 0 at the last touch to 1 when the timer is spent. Halfway through, with an
        // average grip of 1 and the wheels off the oil, the grip is 0.5.
        const float worn = InverseLerp(currentOverrideSurface->overrideSurfaceLength, 0, overrideSurfaceTimer);
        roadFrictionMultiplier = Lerp(overrideGrip, gripSum / 4, worn);
    } else {
        roadFrictionMultiplier = Lerp(gripSum / 4, 1.0f, cancelled);
    }
}

void KartTraction::WearOffOverrideSurface(float dt) {
    if (!overrideSurface)
        return;
    overrideSurfaceTimer -= dt;
    overrideSurface = overrideSurfaceTimer > 0;
}
