/*
 * Adds to the given Types the components that DeveloperTools reaches through Get, and
 * DeveloperTools itself.
 */
#include "developer/BackendTestsController.h"
#include "developer/DeveloperTools.h"
#include "developer/LogReceiverCore.h"
#include "developer/Stats.h"
#include "engine/describe/Types.h"

void AddDeveloperTypes(Types& types) {
    types.Add<BackendTestsController>();
    types.Add<DeveloperTools>();
    types.Add<LogReceiverCore>();
    types.Add<Stats>();
}
