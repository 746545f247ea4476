#pragma once

#include "engine/scene/SceneObject.h"
#include "support/Hand.h"

#include <deque>

/// Drives the player's kart as a person would: all it does is steer left or right, and what it decides reaches its hand
/// only after its reaction time.
class ThumbDriver {
public:
    ThumbDriver(Ref<SceneObject> kart, float reactionSeconds, std::shared_ptr<Hand> hand = Hand::Named("finger"));

    /// Before each frame of 0.02 s.
    void Drive();

private:
    /// -1, 0 or 1.
    int Decide() const;

    Ref<SceneObject> kart;
    std::shared_ptr<Hand> hand;
    /// Decided, and on its way to the hand.
    std::deque<int> pending;
    int lastDecision = 0;
};
