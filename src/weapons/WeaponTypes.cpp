#include "engine/describe/Types.h"

void AddWeaponTypes(Types&) {}
