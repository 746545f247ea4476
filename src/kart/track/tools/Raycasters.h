#pragma once

#include "engine/scene/Component.h"
#include "kart/track/Raycast.h"

class SplineSampler;

/// Casts a ray in every step, and shows where it lands.
class Raycaster : public Component {
public:
    static void Describe(Description<Raycaster>& d);

    void OnFixedStep() override;
    void OnDrawDebug() override;

    /// For all probes: the wheels' own raycast, or else the engine's.
    static inline bool useOptimized = true;

    Vec3 rayDir = Vec3::down;
    float rayLength = 30;
    Ref<Transform> sphere;

private:
    void Mark(Vec3 point, Vec3 normal) const;

    OptimizedRaycast::RaycastHit oHit;
};

/// A ray that travels along a spline and shows nothing: it is only there to take time.
class RaycasterNoVisual {
public:
    RaycasterNoVisual(const Ref<SplineSampler>& spline, Vec3 offset, float startPercent)
        : t(startPercent), spline(spline), offset(offset) {}

    void ManualUpdate();

    float t;
    bool looped = false;

private:
    Ref<SplineSampler> spline;
    Vec3 offset;
    OptimizedRaycast::RaycastHit oHit;
};

/// Carries a `Raycaster` round a spline.
class TestSplineFollower : public Component {
public:
    static void Describe(Description<TestSplineFollower>& d);

    void OnStart() override { t = startPercent; }
    void OnFixedStep() override;

    Ref<SplineSampler> sampler;
    float startPercent = 0;
    float speed = 50;

private:
    float t = 0;
};
