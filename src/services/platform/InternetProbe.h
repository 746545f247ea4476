#pragma once

#include "engine/base/Function.h"

/// Asks whether anything at all answers beyond the game, to tell a dead line from a dead server.
class InternetProbe {
public:
    virtual ~InternetProbe() = default;

    /// `onAnswer` runs in a later frame, or never.
    virtual void Ping(Function<void()> onAnswer) = 0;
};
