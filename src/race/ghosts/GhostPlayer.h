#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "race/ghosts/GhostData.h"

/// Holds the recording of a ghost's kart. It doesn't play it yet, so the kart stays on the grid.
class GhostPlayer : public Component {
public:
    /// With the lap that begins.
    static inline Event<int> OnFinishedLap;

    GhostData data;
};
