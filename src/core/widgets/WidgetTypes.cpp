#include "engine/describe/Types.h"

void AddWidgetTypes(Types&) {}
