/*
 * Registers the handler component, so that it is among the known types.
 */
#include "core/actions/ActionHandler.h"
#include "engine/describe/Types.h"

void AddActionTypes(Types& types) {
    types.Add<Tessaly::ActionHandler>();
}
