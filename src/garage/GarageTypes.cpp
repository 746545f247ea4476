#include "engine/describe/Types.h"
#include "garage/KartShowcase.h"

void AddGarageTypes(Types& types) {
    types.Add<KartShowcase>();
}
