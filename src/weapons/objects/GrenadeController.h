#pragma once

#include "weapons/core/BaseSpawnable.h"

/// The bomb: thrown ahead, it slides along the ground and goes off at a wall, at a kart, at its owner's second press,
/// or when its time is up. Only the owner's device moves it.
class GrenadeController : public BaseSpawnable {
public:
    static void Describe(Description<GrenadeController>& d);

    static Vec3 ThrowDirection(const SceneObject& thrower);

    void OnLateFrame() override;
    void OnTrigger(Phase phase, Ref<Collider> other) override;
    void ActivatePhase2() override;

    float lifeTime = 5;
    /// Along the ground. It leaves with three quarters of it.
    float speed = 10;
    float acceleration = 20;
    float gravity = -55;
    float explosionRadius = 7;
    /// Of the ball itself.
    float radius = 0.72f;
    /// Seconds in which it spares its owner.
    float ignoreCollisionTime = 1;
    /// What sets it off, and what it slides on.
    LayerMask hitMask, groundMask;
    Ref<Transform> model;

protected:
    bool SendsUdpData() const override { return true; }
    void OnSpawn() override;
    void UpdateFixedLogic() override;

private:
    void Accelerate(float deltaTime);
    void MoveOverGround(Vec3 next, float deltaTime);
    void Explode();

    Vec3 velocity;
    /// Of the ground in the last step; nothing in the air.
    std::optional<Vec3> oldNormal;
    float lifeTimer = 0;
};
