#include "engine/describe/Types.h"

void AddTrackTypes(Types&) {}
