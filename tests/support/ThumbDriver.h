#pragma once

#include "engine/scene/SceneObject.h"

#include <deque>

/// Drives the player's kart as a person would: all it does is touch the left or the right of the screen, and what it
/// decides reaches the screen only after its reaction time.
class ThumbDriver {
public:
    ThumbDriver(Ref<SceneObject> kart, float reactionSeconds);

    /// Before each frame of 0.02 s.
    void Drive();

private:
    /// -1, 0 or 1.
    int Decide() const;
    void Touch(int side);

    Ref<SceneObject> kart;
    /// Decided, and on its way to the thumb.
    std::deque<int> pending;
    int lastDecision = 0;
    int touching = 0;
};
