#pragma once

#include "engine/math/Color.h"

/// The colour for one channel of a mask.
struct MaskColor {
    int channelID = 0;
    Color color;
};
