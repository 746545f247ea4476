#include "engine/describe/Types.h"
#include "garage/KartShowcase.h"
#include "garage/SlotContainer.h"

void AddGarageTypes(Types& types) {
    types.Add<KartShowcase>();
    types.Add<SlotContainer>();
}
