#pragma once

#include "kart/track/tools/Raycasters.h"

/// The scene "raycast_test": sends thousands of rays round a track, so that the frame rate shows what the wheels' own
/// raycast gains over the engine's.
class RaycastTest : public Component {
public:
    static void Describe(Description<RaycastTest>& d);

    void OnStart() override;
    void OnFixedStep() override;
    void OnDrawDebug() override;

    /// While the new probes have room behind the last ones.
    bool CanSpawn() const;
    /// A thousand unseen probes, if it can.
    void SpawnRaycasters();
    /// Five hundred probes that are seen, ten at a time.
    Routine Spawn();

    Ref<SplineSampler> splineUser;
    /// A template: a `TestSplineFollower` with a `Raycaster` below it.
    Ref<SceneObject> raycaster;
    /// The rays in flight.
    unsigned counter = 1;

private:
    std::vector<RaycasterNoVisual> raycasters;
};
