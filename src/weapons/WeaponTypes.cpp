#include "engine/describe/Types.h"
#include "weapons/DamageController.h"
#include "weapons/WeaponController.h"
#include "weapons/WeaponDef.h"
#include "weapons/WeaponManager.h"

void AddWeaponTypes(Types& types) {
    types.Add<DamageController>();
    types.Add<WeaponController>();
    types.Add<WeaponDef>();
    types.Add<WeaponManager>();
}
