#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/describe/TypeOf.h"
#include "engine/documents/Json.h"

#include <string>
#include <vector>

/// A stretch of distance behind the leader, and the weights of the weapons that are drawn there.
struct SharedItemDistanceArea {
    float length = 0;
    OrderedMap<std::string, int> possibleItems;

    static void Describe(Description<SharedItemDistanceArea>& d);
};

struct WeaponLimits {
    /// In seconds.
    int GlobalCooldown = 0;
    int LimitPerPlayer = 0;

    static void Describe(Description<WeaponLimits>& d);
};

/// What item boxes give, and the tunables of single weapons.
struct BackendWeaponManager {
    /// A row for each race position, the leader's first.
    std::vector<std::vector<SharedItemDistanceArea>> itemDrops;
    OrderedMap<std::string, WeaponLimits> limits;
    int maxConsecutiveWeaponCount = 0;
    OrderedMap<std::string, Json> configurations;

    static void Describe(Description<BackendWeaponManager>& d);
};
