#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class DriftController;
class KartPhysicsController;
class SurfaceDef;
class TireVisualController;

/// Draws the skid mark of one tyre while its kart drifts.
class WheelEffects2 : public Component {
public:
    static void Describe(Description<WheelEffects2>& d);

    void OnStart() override;
    void OnLateFrame() override;
    void OnDisable() override { EndSkidTrail(); }

    bool IsSkidding() const { return static_cast<bool>(skidTrail); }
    void EndSkidTrail();

    Ref<SceneObject> skidTrailTemplate;
    int afterAirSkidmarkFrames = 7;

private:
    void StartSkidTrail();
    void FollowTire();
    Vec3 ContactPoint() const;

    static inline Ref<SceneObject> skidTrailsDetachedParent;

    Ref<KartPhysicsController> kartPhysics;
    Ref<DriftController> driftController;
    Ref<TireVisualController> tireVisualController;
    Ref<SceneObject> skidTrail;
    Ref<SurfaceDef> currentSurface;
    int airFrameTimer = 0;
};
