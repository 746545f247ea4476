#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// Keeps a piece of scenery turning about an axis of its own: a big wheel, a windmill, the clouds.
class RotateController : public Component {
public:
    static void Describe(Description<RotateController>& d);

    /// Degrees a second.
    float rotateSpeed = 10;
    Vec3 axis = Vec3::right;

    void OnLateFrame() override;
};
