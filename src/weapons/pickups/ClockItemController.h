#pragma once

#include "weapons/pickups/BaseCollectable.h"

/// A clock that gives a challenge more time.
class ClockItemController : public BaseCollectable {
public:
    static void Describe(Description<ClockItemController>& d);

    void Collect(const Ref<SceneObject>& collector) override;

    /// In seconds.
    float timeIncrease = 10;
};
