#include "engine/describe/Types.h"

void AddKartDataTypes(Types&) {}
