#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <vector>

class SplineSampler;

/// One camera run: the way that the camera takes, and the way of the point that it looks at.
class CameraPathHelper : public Component {
public:
    static void Describe(Description<CameraPathHelper>& d);

    /// These two give zero where the spline is missing.
    Vec3 GetPosition(float t) const;
    Vec3 GetLookTarget(float t) const;
    Ref<Transform> GetMoveSpline() const;
    Ref<Transform> GetLookSpline() const;

    /// Moves `camera` for `dt` seconds after a run's points, lagging a little so that corners are rounded.
    static void Chase(Transform& camera, Vec3 position, Vec3 lookTarget, float dt);

    Ref<SplineSampler> moveSpline;
    Ref<SplineSampler> lookSpline;
};

/// Camera runs that are flown one after the other.
class CameraPathSet : public Component {
public:
    static void Describe(Description<CameraPathSet>& d);

    std::vector<Ref<CameraPathHelper>> cameraPaths;
};
