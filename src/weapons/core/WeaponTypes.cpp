/*
 * Adds the weapon classes to the given types, one call each. Plain structs such as WeaponVisuals
 * and WeaponsMode are not added here: they are described as parts of the classes that hold them,
 * WeaponDef and WeaponManager.
 */
#include "engine/describe/Types.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/DebugWeaponMenu.h"
#include "weapons/core/DetachAndDestroy.h"
#include "weapons/core/EMPDamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponFlourish.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/core/WeaponVisualManager.h"

void AddWeaponTypes(Types& types) {
    types.Add<DamageController>();
    types.Add<DebugWeaponMenu>();
    types.Add<DetachAndDestroy>();
    types.Add<EMPDamageController>();
    types.Add<WeaponController>();
    types.Add<WeaponDef>();
    types.Add<WeaponFlourish>();
    types.Add<WeaponManager>();
    types.Add<WeaponTextureChanger>();
    types.Add<WeaponVisualManager>();
}
