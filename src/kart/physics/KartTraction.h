#pragma once

#include "engine/base/Ref.h"

#include <span>

class KartPhysicsSettings;
class SurfaceDef;
class WheelController;

/// What the ground under a kart's wheels does to its top speed, acceleration and grip. Part of the motion model.
class KartTraction {
public:
    void Update(std::span<const Ref<WheelController>> wheels, const KartPhysicsSettings& settings, float dt);
    /// Oil and its like only wear off while the tyres roll.
    void WearOffOverrideSurface(float dt);

    float groundSpeedMultiplier = 1;
    float roadAccelerationMultiplier = 1;
    float roadFrictionMultiplier = 0;
    float cameraShake = 0;
    bool touchesResetSurface = false;
    bool overrideSurface = false;
    Ref<SurfaceDef> currentOverrideSurface;

private:
    float overrideSurfaceTimer = 0;
};
