#include "engine/describe/Types.h"

void AddCoreTypes(Types&) {}
