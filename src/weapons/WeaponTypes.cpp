/*
 * Registers the weapon classes with the type registry it is given, among them the DamageController
 * that applies hits and the WeaponAIController that decides for computer drivers. It is a plain
 * list of calls and keeps no state.
 */
#include "engine/describe/Types.h"
#include "weapons/ClockItemController.h"
#include "weapons/CoinController.h"
#include "weapons/DamageController.h"
#include "weapons/EMPDamageController.h"
#include "weapons/SceneItemManager.h"
#include "weapons/TargetLockController.h"
#include "weapons/WeaponAIController.h"
#include "weapons/WeaponController.h"
#include "weapons/WeaponDef.h"
#include "weapons/WeaponManager.h"
#include "weapons/WeaponTutorialHelper.h"

void AddWeaponTypes(Types& types) {
    types.Add<DamageController>();
    types.Add<EMPDamageController>();
    types.Add<TargetLockController>();
    types.Add<WeaponController>();
    types.Add<WeaponDef>();
    types.Add<WeaponManager>();
    types.Add<WeaponTutorialHelper>();
    types.Add<ClockItemController>();
    types.Add<CoinController>();
    types.Add<SceneItemManager>();
    types.Add<WeaponAIController>();
}
