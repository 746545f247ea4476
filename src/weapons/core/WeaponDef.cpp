#include "weapons/core/WeaponDef.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"

void WeaponDef::Describe(Description<WeaponDef>& d) {
    d.Field("weaponID", &WeaponDef::weaponID);
    d.Field("weaponIcon", &WeaponDef::weaponIcon);
    d.Field("phase2Icon", &WeaponDef::phase2Icon);
}
