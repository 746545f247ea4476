/*
 * Adds the chest manager and the two kinds of looks it uses to Types.
 */
#include "economy/chests/ChestManager.h"
#include "engine/describe/Types.h"

void AddChestTypes(Types& types) {
    types.Add<ChestItemVisualDef>();
    types.Add<ChestManager>();
    types.Add<ChestVisualDef>();
}
