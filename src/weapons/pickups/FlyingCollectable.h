#pragma once

#include "presentation/effects/Fading.h"
#include "weapons/pickups/BaseCollectable.h"

#include <optional>

class Renderer;

/// A pick-up that turns on its spot, flies into the kart that takes it, and is back a moment later for whoever
/// follows; in a time trial it stays away. `SceneItemManager` steps them all.
class FlyingCollectable : public BaseCollectable, public Fading {
public:
    static void Describe(Description<FlyingCollectable>& d);

    void OnStart() override;

    void Collect(const Ref<SceneObject>& collector) override;
    void ManualUpdate(float deltaTime, Vec3 eye);
    void RehearseFading() const override;
    /// Two karts may reach it in the same step: only the first gets it.
    bool IsTaken() const { return collectTimer || !object->ActiveSelf(); }

    /// Degrees a second.
    float rotateSpeed = 10;

protected:
    struct Flight {
        /// In the collector's space.
        Vec3 target;
        float seconds = 0.05f;
    };

    virtual Flight GetFlight() const { return {}; }
    /// Nothing: it doesn't come back.
    virtual std::optional<float> RespawnSeconds() const = 0;
    /// Only while a camera sees it.
    virtual void Idle(float deltaTime);
    virtual void OnArrived();

    /// The model's yaw.
    float angle = 0;

private:
    void FlyIntoKart(float deltaTime);
    void WaitForRespawn(float deltaTime);

    Ref<Renderer> renderer;
    /// Each runs only in its part of the pick-up's life.
    std::optional<float> collectTimer, resetTimer;
};
