#pragma once

#include "engine/math/Shapes.h"
#include "engine/scene/SceneObject.h"
#include "kart/track/Raycast.h"

class KartPhysicsController;
class SurfaceData;
class SurfaceDef;

/// One of a kart's four ground probes. All that the motion model knows of the ground comes from their records.
class WheelController : public Component {
public:
    struct WheelData {
        /// Never empty once the wheel has probed, provided that the scene has a default surface.
        const Ref<SurfaceDef>& GetSurfaceDef() const { return surfaceDef; }
        /// Nothing stands for the scene's default surface.
        void SetSurfaceDef(const Ref<SurfaceDef>& surface);

        bool grounded = false;
        /// The distance counts from the wheel and is negative for ground above it. Without a hit the point is the
        /// probe's end.
        OptimizedRaycast::RaycastHit hitInfo;
        Ref<SurfaceDef> surfaceDef;
        bool isDynamic = false;
        bool isDriftChallenge = false;
        Ref<Transform> dynamicRoot;
    };

    struct Ground {
        Plane plane;
        /// Whether a wheel that finds it stands on it.
        bool carries;
    };

    static void Describe(Description<WheelController>& d);

    void ManualFixedUpdate();
    /// Where any short line enters the ground that this wheel drives on.
    std::optional<Ground> GroundBetween(Vec3 from, Vec3 to) const;
    bool IsGrounded() const { return wheelData.grounded; }
    void ToggleRaycast() { useEngineRaycasts = !useEngineRaycasts; }

    /// The probe reaches this far above and below the wheel.
    float length = 0.6f;
    LayerMask layerMask;
    /// Frames from one full query to the next; in between the wheel stays on the plane that it found last.
    int raycastInterval = 1;
    bool useEngineRaycasts = false;
    WheelData wheelData;

private:
    void Init();
    bool IsFullQueryFrame() const;
    bool ProbeEngine(Vec3 start, Vec3 up);
    bool ProbeLastPlane(Vec3 start, Vec3 up);
    bool ProbeTree(Vec3 start, Vec3 up);
    void RecordHit(const SurfaceData* ground);
    void RecordMiss(Vec3 probeEnd);

    Ref<KartPhysicsController> kartPhysics;
    int raycastDistribution = 0;
    Ref<Collider> cachedCollider;
    Ref<SurfaceData> cachedSurfaceData;
    bool init = false;
};
