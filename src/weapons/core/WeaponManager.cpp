#include "weapons/core/WeaponManager.h"

#include "engine/describe/Description.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponDef.h"

#include <algorithm>

void WeaponManager::Describe(Description<WeaponManager>& d) {
    d.Field("weapons", &WeaponManager::weapons);
}

Ref<WeaponDef> WeaponManager::GetWeaponWithID(std::string_view id) const {
    Ref<WeaponDef> found;
    for (const Ref<WeaponDef>& weapon : weapons)
        if (!found || weapon->weaponID == id)
            found = weapon;
    return found;
}

void WeaponManager::SendDamageToAll(const Damage& damage) const {
    if (damage.weaponID.empty()) {
        Log::Info("send damage, weaponID null!");
        return;
    }
    for (const std::shared_ptr<Player>& player : GameHelper::Instance()->GetCurrentRoomPlayers()) {
        const Ref<SceneObject> kart = player->Kart();
        if (kart && std::ranges::count(damage.hitPlayers, player->ID) > 0)
            kart->Get<DamageController>()->ReceiveDamageThisClient(damage.shooterID, damage.weaponID);
    }
}
