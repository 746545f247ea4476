#pragma once

#include "weapons/pickups/BaseCollectable.h"

#include <optional>

class Renderer;

/// A coin that charges the battery of the kart that takes it. It flies into the kart and is back a moment later, for
/// whoever follows. `SceneItemManager` steps all coins.
class CoinController : public BaseCollectable {
public:
    static void Describe(Description<CoinController>& d);

    void OnStart() override;

    void Collect(const Ref<SceneObject>& collector) override;
    void ManualUpdate(float deltaTime);

    /// Degrees a second.
    float rotateSpeed = 10;

private:
    void FlyIntoKart(float deltaTime);
    void WaitForRespawn(float deltaTime);

    Ref<Renderer> renderer;
    float angle = 0;
    /// Each runs only in its part of the coin's life.
    std::optional<float> collectTimer, resetTimer;
    /// Where the charge effect plays.
    Ref<Transform> coinCollector;
};
