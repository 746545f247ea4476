/*
 * Deals a hit on this device: players in the room who are listed in hitPlayers and have a kart get
 * it through their DamageController. Damage without a weapon id is logged and dropped whole.
 */
#include "weapons/WeaponManager.h"

#include "net/GameHelper.h"
#include "net/Player.h"
#include "weapons/DamageController.h"

#include <algorithm>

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
