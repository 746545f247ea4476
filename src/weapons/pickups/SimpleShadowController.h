#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// The shadow of a pick-up. It lays itself on the ground once, and stays there when the pick-up flies off.
class SimpleShadowController : public Component {
public:
    static void Describe(Description<SimpleShadowController>& d);

    void OnStart() override { RaycastShadowPosition(); }

    /// Without ground within reach it stays as it was authored.
    void RaycastShadowPosition();
    void InitShadow(Vec3 position, Vec3 normal);

    Ref<Transform> targetTransform;
};
