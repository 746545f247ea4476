#include "engine/describe/Types.h"
#include "progression/pass/ZestPassManager.h"

void AddPassTypes(Types& types) {
    types.Add<ZestPassManager>();
}
