#include "engine/describe/Types.h"

void AddBackendTypes(Types&) {}
