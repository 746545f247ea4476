#include "weapons/core/WeaponController.h"

#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponDef.h"

bool WeaponController::HasWeapon() const {
    return static_cast<bool>(currentWeapon);
}

bool WeaponController::HasBoost() const {
    if (!currentWeapon)
        return false;
    const std::string& id = currentWeapon->weaponID;
    return id == "BOOST" || id == "EXP_BOOST" || id == "OVERCHARGE";
}

void WeaponController::SetWeapon(Ref<WeaponDef> weapon) {
    currentWeapon = weapon;
    OnWeaponChanged.Raise(weapon, 0, weapon ? 1 : 0);
}

void WeaponController::TryUseWeapon() {
    if (currentWeapon && !Get<DamageController>()->takingDamage)
        SetWeapon({});
}
