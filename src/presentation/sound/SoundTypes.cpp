#include "engine/describe/Types.h"

void AddSoundTypes(Types&) {}
