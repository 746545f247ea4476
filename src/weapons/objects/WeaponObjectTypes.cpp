#include "engine/describe/Types.h"
#include "weapons/objects/TargetLockController.h"

void AddWeaponObjectTypes(Types& types) {
    types.Add<TargetLockController>();
}
