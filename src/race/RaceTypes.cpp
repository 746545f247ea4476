#include "engine/describe/Types.h"

void AddRaceTypes(Types&) {}
