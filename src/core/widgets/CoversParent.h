#pragma once

#include "engine/scene/Component.h"

/// Keeps the image beside it so large that it fills its parent, whatever the shape of that, and undistorted. What
/// sticks out is for a `Mask` to cut.
class CoversParent : public Component {
public:
    void OnLateFrame() override;

    float zoom = 1;
};
