#pragma once

#include "weapons/pickups/FlyingCollectable.h"

/// A box that gives a weapon. The slot of the kart that drives through it decides which.
class ItemBoxController : public FlyingCollectable {
public:
    static void Describe(Description<ItemBoxController>& d);

    ItemBoxController() { rotateSpeed = 100; }

    void OnStart() override;

    /// The weapon that this box always gives; empty: one is drawn.
    std::string overrideItemID;
    /// Turned towards the camera.
    Ref<Transform> highlightRoot;

protected:
    Flight GetFlight() const override { return {{0, 0.6f, 0}, 0.07f}; }
    std::optional<float> RespawnSeconds() const override { return 0.8f; }
    void Idle(float deltaTime) override;
    void OnArrived() override;

private:
    Ref<Transform> camera;
    /// In radians.
    float swayPhase = 0;
};
