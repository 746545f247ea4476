#pragma once

#include "engine/scene/Transform.h"

/// Keeps its object where `target` is and turns it slowly, as a sky stays round the camera.
class FollowPosition : public Component {
public:
    static void Describe(Description<FollowPosition>& d);

    void OnStart() override { eulerRotation = transform->LocalEuler(); }
    void OnLateFrame() override;

    Ref<Transform> target;
    Vec3 offset;
    /// Degrees a second.
    float rotateSpeed = 1;

private:
    Vec3 eulerRotation;
};
