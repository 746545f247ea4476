/*
 * Names the fields of the item-box and weapon tunables, from the manager's drop table down to the
 * distance areas in it and the limits of the weapons. The names are strings, so renaming a member
 * doesn't rename its key.
 */
#include "backend/data/SharedWeapons.h"

#include "engine/describe/Description.h"

void SharedItemDistanceArea::Describe(Description<SharedItemDistanceArea>& d) {
    d.Field("length", &SharedItemDistanceArea::length);
    d.Field("possibleItems", &SharedItemDistanceArea::possibleItems);
}

void WeaponLimits::Describe(Description<WeaponLimits>& d) {
    d.Field("GlobalCooldown", &WeaponLimits::GlobalCooldown);
    d.Field("LimitPerPlayer", &WeaponLimits::LimitPerPlayer);
}

void BackendWeaponManager::Describe(Description<BackendWeaponManager>& d) {
    d.Field("itemDrops", &BackendWeaponManager::itemDrops);
    d.Field("limits", &BackendWeaponManager::limits);
    d.Field("maxConsecutiveWeaponCount", &BackendWeaponManager::maxConsecutiveWeaponCount);
    d.Field("configurations", &BackendWeaponManager::configurations);
}
