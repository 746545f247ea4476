#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vectors.h"

#include <span>

class LapCheck;
class MyInterpolateController;
class SceneObject;
class Transform;
template<class T>
class Description;

/// The three ways in which the race camera shows a kart that the player no longer drives: sweeping round it, from the
/// roadside, and from ahead. Each has a beginning and a step, which place `camera`.
class SpectatorShots {
public:
    static void Describe(Description<SpectatorShots>& d);

    void SetKart(const SceneObject& kart);

    void BeginSweep();
    /// From the point looked at towards the camera's opposite, in the kart's own axes, so many seconds into the shot.
    Vec3 SweepDirection(float seconds) const;

    void BeginRoadside() { spectateTrackTimer = 0; }
    void StepRoadside(Transform& camera, std::span<const Vec3> spots, float dt);

    void BeginFromAhead(Transform& camera);
    void StepFromAhead(Transform& camera, float dt);

    /// Metres along the track to the point in whose direction the camera stands.
    float lookAtPlayerOffset = 16;
    float lookAtPlayerDistance = 7;
    float lookAtPlayerYOffset = 3;

private:
    bool CanLookFromAhead() const;
    float PercentAhead() const;
    void PlaceAhead(Transform& camera, float percent);

    Ref<LapCheck> lapCheck;
    Ref<MyInterpolateController> targetInterpolateController;

    Vec3 spectateAxis = Vec3::up;
    Vec3 spectateAxisTo = Vec3::up;
    float spectateTrackTimer = 0;
    float prevCamPercent = 10;
};
