/*
 * Adds the guard components, among them the reload handler and the integrity check, to the list of
 * types it is handed.
 */
#include "engine/describe/Types.h"
#include "startup/guards/GameReloadHandler.h"
#include "startup/guards/IntegrityCheck.h"
#include "startup/guards/MaintenanceManager.h"
#include "startup/guards/SaveWarning.h"

void AddGuardTypes(Types& types) {
    types.Add<GameReloadHandler>();
    types.Add<IncomingMaintenancePopupHelper>();
    types.Add<IntegrityCheck>();
    types.Add<MaintenanceManager>();
    types.Add<SaveWarning>();
}
