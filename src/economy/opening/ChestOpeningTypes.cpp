/*
 * Registers the components of the chest opening screen with the engine's type table, all in one
 * call.
 */
#include "economy/opening/ChestDisplayController.h"
#include "economy/opening/ChestItemHelper.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "engine/describe/Types.h"

void AddChestOpeningTypes(Types& types) {
    types.Add<ChestDisplayController>();
    types.Add<ChestItemHelper>();
    types.Add<ChestOpenMenuController>();
}
