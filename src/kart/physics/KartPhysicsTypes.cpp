#include "engine/describe/Types.h"

void AddKartPhysicsTypes(Types&) {}
