#pragma once

#include "engine/time/DateTime.h"
#include "weapons/drops/DropTable.h"

#include <cstdint>
#include <map>

class Random;

/// Decides what item boxes give, and remembers what they gave in this race. It needs no scene: `WeaponManager` keeps
/// one for races without a server, and the game server one for each room.
class WeaponDraw {
public:
    struct Request {
        std::uint32_t memberID = 0;
        bool isBot = false;
        /// The leader's is 0.
        int position = 0;
        float distanceToFirst = 0;
    };

    /// Takes the default table and the limits from the game data. A broken table is logged, and the last one stays.
    void ParseWeapons(const BackendWeaponManager& section);
    /// Forgets the last race, bans included. The room's own table holds if its data has a sound one.
    void OnRaceStart(const Json& roomData);

    /// Null if the table in force has none.
    const ItemDistanceArea* GetDropArea(int position, float distanceToFirst) const;
    /// A weapon's text id; the catalogue's first if there is nothing to give.
    std::string GetRandomWeapon(const Request& request, DateTime now, Random& random);

    const DropTable& DefaultTable() const { return itemDrops; }

    std::vector<std::string> bannedWeapons, bannedWeaponsBots;

private:
    bool IsBannedWeapon(const Request& request, const std::string& weaponID, DateTime now);
    std::vector<ItemDropChanceDef> AllowedChances(const Request& request, DateTime now);

    DropTable itemDrops;
    std::optional<DropTable> alternativeItemDrops;
    OrderedMap<std::string, WeaponLimits> limits;
    int maxConsecutiveWeaponCount = 0;
    /// When each weapon was last drawn.
    OrderedMap<std::string, DateTime> GlobalCooldowns;
    /// By member, oldest first.
    std::map<std::uint32_t, std::vector<std::string>> WeaponHistory;
};
