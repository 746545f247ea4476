/*
 * Draws a weapon by weight from the area that fits the racer's position and distance, after
 * striking out unknown, banned, exhausted and cooling ones. Each draw is written to the member's
 * history and the weapon's cooldown, which the next draw's filter reads. Both last for one race:
 * OnRaceStart clears them and picks the table in force.
 */
#include "weapons/drops/WeaponDraw.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "weapons/drops/WeaponIds.h"

#include <algorithm>

namespace {

/// Keeps the sum of all weights within an int, whatever a room's master has written.
constexpr int greatestWeight = 100'000'000;

// Counts back from the newest entry to the first different id: after A, B, B it gives 2 for B and
// 0 for A.
int GetConsecutiveWeaponCount(const std::vector<std::string>& history, const std::string& weaponID) {
    const auto other = std::find_if(history.rbegin(), history.rend(), [&](const auto& id) { return id != weaponID; });
    return static_cast<int>(other - history.rbegin());
}

std::string Pick(const std::vector<ItemDropChanceDef>& chances, Random& random) {
    int total = 0;
    for (const auto& [weaponID, weight] : chances)
        total += weight;
    // Each weight takes its share off the roll until it drops below 0. With weights 3 and 2, a
    // roll of 2 picks the first and a roll of 3 the second; a weight of 0 can't be picked.
    int roll = random.Int(0, total);
    for (const auto& [weaponID, weight] : chances) {
        roll -= weight;
        if (roll < 0)
            return weaponID;
    }
    Log::Error("GetRandomWeapon weapon null");
    return std::string(WeaponIds::all.front());
}

} // namespace

void WeaponDraw::ParseWeapons(const BackendWeaponManager& section) {
    limits = section.limits;
    maxConsecutiveWeaponCount = section.maxConsecutiveWeaponCount;
    try {
        // The detour through JSON puts this table through the same checks as a room's. An error
        // strikes before the assignment, but the limits above have already been replaced.
        itemDrops = GetItemsFromJObject(GetJsonDef(section.itemDrops));
    } catch (const JsonError& error) {
        Log::Error(std::string("Failed to parse powerup balance from shared ") + error.what());
    }
}

void WeaponDraw::OnRaceStart(const Json& roomData) {
    bannedWeapons.clear();
    bannedWeaponsBots.clear();
    GlobalCooldowns.clear();
    WeaponHistory.clear();
    // Reset before reading, or a room without a sound table would play with the last room's.
    alternativeItemDrops.reset();
    try {
        if (const Json* table = roomData.Find("Weapons"))
            alternativeItemDrops = GetItemsFromJObject(*table);
    } catch (const JsonError& error) {
        Log::Error(std::string("Failed to parse powerup balance from room ") + error.what());
    }
}

const ItemDistanceArea* WeaponDraw::GetDropArea(int position, float distanceToFirst) const {
    return FindDropArea(alternativeItemDrops ? *alternativeItemDrops : itemDrops, position, distanceToFirst);
}

std::string WeaponDraw::GetRandomWeapon(const Request& request, DateTime now, Random& random) {
    const std::string weaponID = Pick(AllowedChances(request, now), random);
    GlobalCooldowns[weaponID] = now;
    WeaponHistory[request.memberID].push_back(weaponID);
    return weaponID;
}

std::vector<ItemDropChanceDef> WeaponDraw::AllowedChances(const Request& request, DateTime now) {
    std::vector<ItemDropChanceDef> chances;
    if (const ItemDistanceArea* area = GetDropArea(request.position, request.distanceToFirst))
        for (const auto& [weaponID, weight] : area->possibleItems)
            if (std::ranges::count(WeaponIds::all, weaponID) > 0 && !IsBannedWeapon(request, weaponID, now))
                chances.emplace_back(weaponID, std::clamp(weight, 0, greatestWeight));
    return chances;
}

bool WeaponDraw::IsBannedWeapon(const Request& request, const std::string& weaponID, DateTime now) {
    if (std::ranges::count(request.isBot ? bannedWeaponsBots : bannedWeapons, weaponID) > 0)
        return true;
    // A member's first request creates an empty history here, which is why this method isn't
    // const.
    const std::vector<std::string>& history = WeaponHistory[request.memberID];
    const WeaponLimits limit = limits.Has(weaponID) ? *limits.Find(weaponID) : WeaponLimits{};
    // A limit of 0 means no limit; with 2, the third draw is refused.
    if (limit.LimitPerPlayer > 0 && std::ranges::count(history, weaponID) >= limit.LimitPerPlayer) {
        Log::Info("Weapon limit reached for " + weaponID);
        return true;
    }
    if (maxConsecutiveWeaponCount > 0 && GetConsecutiveWeaponCount(history, weaponID) >= maxConsecutiveWeaponCount) {
        Log::Info("Consecutive weapon limit reached!");
        return true;
    }
    const DateTime* lastDrawn = GlobalCooldowns.Find(weaponID);
    // Cooldowns are kept by weapon, not by member, so one racer's draw blocks it for the whole
    // room. At exactly the cooldown's end it is still blocked.
    if (limit.GlobalCooldown > 0 && lastDrawn && *lastDrawn >= now.AddSeconds(-limit.GlobalCooldown)) {
        Log::Info("Global cooldown active for " + weaponID);
        return true;
    }
    return false;
}
