#pragma once

#include "engine/time/Routine.h"

/// Has all that a race can show drawn once behind the loading picture, so that no shader is compiled while one drives.
namespace RaceRehearsal {

/// Start it when the karts stand on the grid. It also has the light of the track's tunnels and lamps fall on them.
Routine Run();

} // namespace RaceRehearsal
