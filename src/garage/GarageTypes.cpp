/*
 * Registers the garage's card and container components with the engine's types.
 */
#include "engine/describe/Types.h"
#include "garage/GarageCard.h"
#include "garage/SlotContainer.h"

void AddGarageTypes(Types& types) {
    types.Add<GarageCard>();
    types.Add<SlotContainer>();
}
