#pragma once

#include "engine/assets/Asset.h"
#include "engine/base/Ref.h"

#include <string>

class Sprite;

/// A weapon, as far as the kart's slot and the race display need to know it.
class WeaponDef : public Asset {
public:
    static void Describe(Description<WeaponDef>& d);

    std::string weaponID;
    Ref<Sprite> weaponIcon;
    Ref<Sprite> phase2Icon;
};
