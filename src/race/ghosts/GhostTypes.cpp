/*
 * Registers the ghost components that the type system has to know.
 */
#include "engine/describe/Types.h"
#include "race/ghosts/CareerGhostRecorderHelper.h"
#include "race/ghosts/GhostPopupHelper.h"

void AddGhostTypes(Types& types) {
    types.Add<CareerGhostRecorderHelper>();
    types.Add<GhostPopupHelper>();
}
