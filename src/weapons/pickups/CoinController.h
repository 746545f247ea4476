#pragma once

#include "weapons/pickups/FlyingCollectable.h"

/// A coin, which charges the battery of the kart that takes it.
class CoinController : public FlyingCollectable {
protected:
    std::optional<float> RespawnSeconds() const override { return 0.2f; }
};
