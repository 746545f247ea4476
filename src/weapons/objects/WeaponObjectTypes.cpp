/*
 * Registers the weapon object classes with the Types that the caller passes in, one call for each
 * class.
 */
#include "engine/describe/Types.h"
#include "weapons/objects/BigRocketController.h"
#include "weapons/objects/ExplosiveBoostController.h"
#include "weapons/objects/GrenadeController.h"
#include "weapons/objects/InstantWeapons.h"
#include "weapons/objects/MineController.h"
#include "weapons/objects/OverchargeController.h"
#include "weapons/objects/TNTController.h"
#include "weapons/objects/TargetLockController.h"

// A new class needs a line here and a header that declares it; DropController, for one, comes in
// through TNTController.h. The list is in alphabetical order, with capitals before small letters.
void AddWeaponObjectTypes(Types& types) {
    types.Add<BigRocketController>();
    types.Add<BoostWeaponController>();
    types.Add<CoinReceiveController>();
    types.Add<DropController>();
    types.Add<EMPController>();
    types.Add<ExplosiveBoostController>();
    types.Add<GrenadeController>();
    types.Add<HornController>();
    types.Add<MineController>();
    types.Add<OverchargeController>();
    types.Add<RocketController>();
    types.Add<TNTController>();
    types.Add<TargetLockController>();
}
