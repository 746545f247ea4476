/*
 * Numbers the catalogue, keeps the weapon draw supplied with game data and race settings, and
 * answers lookups by id, index or item mode. Waking up sets the numbers and subscribes to data
 * updates and race starts. A draw then passes through `draw`, whose result is looked up in the
 * catalogue.
 */
#include "weapons/core/WeaponManager.h"

#include "backend/data/Shared.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "progression/career/CareerDefs.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"
#include "weapons/core/WeaponDef.h"

namespace {

void AppendIds(std::vector<std::string>& ids, const std::vector<Ref<WeaponDef>>& weapons) {
    for (const Ref<WeaponDef>& weapon : weapons)
        ids.push_back(weapon->weaponID);
}

} // namespace

void WeaponsMode::Describe(Description<WeaponsMode>& d) {
    d.Field("name", &WeaponsMode::name);
    d.Field("localization", &WeaponsMode::localization);
    d.Field("itemList", &WeaponsMode::itemList);
}

void WeaponManager::Describe(Description<WeaponManager>& d) {
    d.Field("weapons", &WeaponManager::weapons);
    d.Field("weaponsModes", &WeaponManager::weaponsModes);
    d.Field("restrictedFromBots", &WeaponManager::restrictedFromBots);
}

void WeaponManager::OnAwake() {
    for (std::uint16_t index = 0; const Ref<WeaponDef>& weapon : weapons)
        weapon->ID = index++;
    Shared::OnSharedUpdated.Add(this, &WeaponManager::ParseWeapons);
    RaceController::OnRaceStart.Add(this, &WeaponManager::OnRaceStart);
    // The event only tells of later updates, so the data at hand is read here.
    ParseWeapons();
    HookMessages();
}

void WeaponManager::ParseWeapons() {
    draw.ParseWeapons(Shared::sharedData().Weapons);
}

void WeaponManager::OnRaceStart() {
    draw.OnRaceStart(GameHelper::Instance()->GetRoom()->RoomData);
    if (GameManager::gameType != GameType::CAREER || !GameManager::careerLevel)
        return;
    // Bots are banned from more than players: from the level's own list for them, and from
    // restrictedFromBots.
    AppendIds(draw.bannedWeapons, GameManager::careerLevel->bannedItems);
    AppendIds(draw.bannedWeaponsBots, GameManager::careerLevel->bannedItemsBots);
    AppendIds(draw.bannedWeaponsBots, restrictedFromBots);
}

Ref<WeaponDef> WeaponManager::GetWeaponWithID(std::string_view id) const {
    Ref<WeaponDef> found;
    // The first weapon is taken whatever its id, and a match replaces it. If two share an id, the
    // later one wins.
    for (const Ref<WeaponDef>& weapon : weapons)
        if (!found || weapon->weaponID == id)
            found = weapon;
    return found;
}

Ref<WeaponDef> WeaponManager::GetWeaponWithID(int index) const {
    // With 10 weapons, index -3 gives weapon 0 and index 25 gives weapon 9.
    return weapons.at(Clamp(index, 0, static_cast<int>(weapons.size()) - 1));
}

Ref<WeaponDef> WeaponManager::GetRandomWeapon(const Player& player, int position, float distanceToFirst) {
    const WeaponDraw::Request request{player.ID, player.IsBot, position, distanceToFirst};
    return GetWeaponWithID(draw.GetRandomWeapon(request, Time::UtcNow(), Random::rules));
}

const DropTable& WeaponManager::GetItemDrops(int itemMode) const {
    // With three modes, 1 and 2 use their own lists, while -1, 0 and 3 get the default table.
    return itemMode > 0 && itemMode < std::ssize(weaponsModes) ? weaponsModes[itemMode].itemList : draw.DefaultTable();
}

std::vector<std::string> WeaponManager::GetItemModeNames() const {
    std::vector<std::string> names;
    for (const WeaponsMode& mode : weaponsModes)
        names.push_back(Texts::Of(mode.localization));
    return names;
}
