/*
 * Lists the fields that a weapon and its look are read from, and settles which icons the weapon
 * shows. The defaults go in as soon as the fields are read, and another look can replace them
 * later.
 */
#include "weapons/core/WeaponDef.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"

void WeaponVisuals::Describe(Description<WeaponVisuals>& d) {
    d.Field("weapon", &WeaponVisuals::weapon);
    d.Field("weaponTexture", &WeaponVisuals::weaponTexture);
    d.Field("weaponIcon", &WeaponVisuals::weaponIcon);
    d.Field("phase2Icon", &WeaponVisuals::phase2Icon);
}

void WeaponDef::Describe(Description<WeaponDef>& d) {
    d.Field("weaponID", &WeaponDef::weaponID);
    d.Field("itemPrefab", &WeaponDef::itemPrefab);
    d.Field("totalUses", &WeaponDef::totalUses);
    d.Field("isMultiPhase", &WeaponDef::isMultiPhase);
    d.Field("secondPhaseUses", &WeaponDef::secondPhaseUses);
    d.Field("ignoreRemoteSpawn", &WeaponDef::ignoreRemoteSpawn);
    d.Field("accentSound", &WeaponDef::accentSound);
    d.Field("defaultWeaponVisuals", &WeaponDef::defaultWeaponVisuals);
}

// A look with only weaponIcon set still gets the default phase2Icon. The defaults stay untouched,
// so looks can be switched repeatedly.
void WeaponDef::UseIconsOf(const WeaponVisuals& look) {
    weaponIcon = look.weaponIcon ? look.weaponIcon : defaultWeaponVisuals.weaponIcon;
    phase2Icon = look.phase2Icon ? look.phase2Icon : defaultWeaponVisuals.phase2Icon;
}
