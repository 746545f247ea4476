#pragma once

#include "engine/scene/Component.h"

/// On an effect that must outlive its weapon, such as a rocket's smoke.
class DetachAndDestroy : public Component {
public:
    static void Describe(Description<DetachAndDestroy>& d);

    /// Leaves the effect where it is, to fade.
    void Detach();

    /// In seconds.
    float DestroyTimeout = 1;
};
