#pragma once

#include "weapons/pickups/FlyingCollectable.h"

/// A clock that gives a challenge more time, once.
class ClockItemController : public FlyingCollectable {
public:
    static void Describe(Description<ClockItemController>& d);

    ClockItemController() { rotateSpeed = 50; }

    void Collect(const Ref<SceneObject>& collector) override;

    /// In seconds.
    float timeIncrease = 10;

protected:
    std::optional<float> RespawnSeconds() const override { return {}; }
    void OnArrived() override;
};
