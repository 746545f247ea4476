#pragma once

/// Has all that a race can show drawn once while its track loads, so that no shader is compiled while one drives.
namespace RaceRehearsal {

/// Call it when the karts stand on the grid.
void Begin();

} // namespace RaceRehearsal
