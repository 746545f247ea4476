#include "engine/describe/Types.h"

void AddUiTypes(Types&) {}
