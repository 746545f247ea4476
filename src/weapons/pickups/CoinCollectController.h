#pragma once

#include "engine/scene/Component.h"

/// Sizes the sphere with which its kart reaches for coins. One of the player's parts can widen it.
class CoinCollectController : public Component {
public:
    static void Describe(Description<CoinCollectController>& d);

    void OnStart() override;

    float normalRadiusWithPart() const;

    float normalRadius = 1.5f;
    bool UsePartModifier = false;
};
