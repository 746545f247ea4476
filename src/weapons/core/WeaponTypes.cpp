#include "engine/describe/Types.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/EMPDamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/core/WeaponTutorialHelper.h"

void AddWeaponTypes(Types& types) {
    types.Add<DamageController>();
    types.Add<EMPDamageController>();
    types.Add<WeaponController>();
    types.Add<WeaponDef>();
    types.Add<WeaponManager>();
    types.Add<WeaponTutorialHelper>();
}
