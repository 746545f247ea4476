#pragma once

#include "engine/math/Color.h"

/// For developers: tells by a colour how the states of a remote kart keep up with the picture. It moves nothing.
class RenderDelayIndicator {
public:
    /// Red while the kart would have to be shown later, white for a while after that, blue when it could catch up.
    /// Times are on the server's clock.
    Color Update(double newestState, double renderTime, bool isPredicting);

private:
    float runningTime = 0;
    float offset = 0;
    float increaseTimer = 0;
    float restoreTimer = 0;
};
