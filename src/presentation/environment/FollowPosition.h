#pragma once

#include "engine/scene/Transform.h"

/// Keeps its object where `target` is without turning it, as a sky stays round the camera.
class FollowPosition : public Component {
public:
    void OnLateFrame() override {
        if (target)
            transform->SetPosition(target->Position());
    }

    Ref<Transform> target;
};
