#pragma once

#include "core/SingletonBehaviour.h"

class WeaponDef;

/// One hit, by a weapon or a hazard, on any number of karts.
struct Damage {
    std::uint32_t shooterID = 0;
    /// -1: no item dealt it.
    int itemID = -1;
    std::string weaponID;
    std::vector<std::uint32_t> hitPlayers;
    Vec3 hitPosition;
    bool hitPositionToPlayer = false;
    bool clearItem = false;
};

/// Deals out damage. So far it does so on this client only, and hands out no weapons.
class WeaponManager : public SingletonBehaviour<WeaponManager> {
public:
    static void Describe(Description<WeaponManager>& d);

    /// The first weapon for an unknown id; empty only if there are none.
    Ref<WeaponDef> GetWeaponWithID(std::string_view id) const;
    void SendDamageToAll(const Damage& damage) const;

    std::vector<Ref<WeaponDef>> weapons;
};
