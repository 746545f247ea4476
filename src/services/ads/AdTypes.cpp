#include "engine/describe/Types.h"
#include "services/ads/AdManager.h"

void AddAdTypes(Types& types) {
    types.Add<AdManager>();
}
