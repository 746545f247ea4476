#include "engine/describe/Types.h"
#include "services/store/Purchaser.h"

void AddStoreTypes(Types& types) {
    types.Add<Purchaser>();
}
