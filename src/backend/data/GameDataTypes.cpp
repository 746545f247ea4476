/*
 * Adds the game data's holder and its news popup helper to the type registry.
 */
#include "backend/data/Shared.h"
#include "backend/data/SharedNewsPopupHelper.h"
#include "engine/describe/Types.h"

void AddGameDataTypes(Types& types) {
    types.Add<Shared>();
    types.Add<SharedNewsPopupHelper>();
}
