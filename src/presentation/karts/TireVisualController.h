#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class KartPhysicsController;
class MeshRenderer;
class WheelController;

/// One visible tyre: rests on the ground that its wheel has found, hangs in the air, steers and spins. Its object
/// lies where the tyre touches level ground. KartVisualController steps it.
class TireVisualController : public Component {
public:
    static void Describe(Description<TireVisualController>& d);

    void Init();
    void ManualFixedUpdate(float fixedDeltaTime);
    void ManualLateUpdate();

    void SetSteering(float steer) { steerRotationTo = steer; }
    void UpdateRotation(float rotation);
    /// In the world: the point at this offset from the tyre's middle, unaffected by its spin and steering.
    Vec3 GetTirePositionLocal(Vec3 localOffset) const;

    float tireRadius = 0.3f;
    /// How far it moves up and down.
    float maxDistance = 0.1f;
    Ref<Transform> tireModel;
    Ref<WheelController> wheel;

private:
    float HeightOfGround() const;
    void UseMaterial(bool fast);

    Ref<KartPhysicsController> kartPhysics;
    Ref<MeshRenderer> renderer;
    bool init = false;
    bool isGhost = false;
    bool fastTires = false;
    float yPos = 0;
    float spinRotation = 0;
    float steerRotation = 0, steerRotationTo = 0;
    Vec3 positionFrom, positionTo;
};
