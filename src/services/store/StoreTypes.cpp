/*
 * Adds the pay sheet and the purchaser to the given types.
 */
#include "engine/describe/Types.h"
#include "services/store/PaySheet.h"
#include "services/store/Purchaser.h"

void AddStoreTypes(Types& types) {
    types.Add<PaySheet>();
    types.Add<Purchaser>();
}
