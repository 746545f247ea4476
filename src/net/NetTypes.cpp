#include "engine/describe/Types.h"

void AddNetTypes(Types&) {}
