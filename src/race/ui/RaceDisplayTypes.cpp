#include "engine/describe/Types.h"

void AddRaceDisplayTypes(Types&) {}
