#include "engine/describe/Types.h"

void AddPresentationTypes(Types&) {}
