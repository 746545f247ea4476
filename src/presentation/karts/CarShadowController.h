#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// The shadow of the kart that the camera follows: thrown onto the road's own mesh and every `ShadowTarget`, so that it
/// bends over kerbs and ramps. Its object carries the projector, and is switched on by `KartSpawner`.
class CarShadowController : public Component {
public:
    static void Describe(Description<CarShadowController>& d);
    /// Whether the open scene names meshes for it to fall on.
    static bool CanFall();

    void OnStart() override;
    void OnLateFrame() override;

    /// The part of the kart that it follows.
    Ref<Transform> visualTarget;
    /// How far a low sun may tilt it from straight below the kart.
    float maxAngle = 30;

private:
    Ref<Transform> kartTransform;
    Vec3 lightForward;
};
