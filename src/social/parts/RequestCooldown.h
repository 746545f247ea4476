#pragma once

#include "engine/time/DateTime.h"

/// How long a player must wait between two part requests. The device remembers the last one.
namespace RequestCooldown {

void Begin(DateTime requestedAt);
/// Not above zero when the player may ask again.
TimeSpan Left();

} // namespace RequestCooldown
