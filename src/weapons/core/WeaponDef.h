#pragma once

#include "engine/assets/Asset.h"
#include "engine/base/Ref.h"

#include <cstdint>
#include <string>

class SceneObject;
class Sprite;
class Texture;
class WeaponDef;

/// How a weapon looks, by default or during a special event. What is left empty stays as the default has it.
struct WeaponVisuals {
    static void Describe(Description<WeaponVisuals>& d);

    Ref<WeaponDef> weapon;
    Ref<Texture> weaponTexture;
    Ref<Sprite> weaponIcon, phase2Icon;
};

/// One weapon of the catalogue: what a use creates, how often it can be used, and its icons.
class WeaponDef : public Asset {
public:
    static void Describe(Description<WeaponDef>& d);

    void OnFieldsRead() override { UseIconsOf(defaultWeaponVisuals); }
    void UseIconsOf(const WeaponVisuals& look);

    /// Its place in the catalogue, by which packets name it.
    std::uint16_t ID = 0;
    std::string weaponID;
    /// Empty: a use creates nothing.
    Ref<SceneObject> itemPrefab;
    int totalUses = 1;
    /// The first use places an object, and the following ones trigger it.
    bool isMultiPhase = false;
    int secondPhaseUses = 1;
    /// Other devices make no copy of its object.
    bool ignoreRemoteSpawn = false;
    /// The id of a sound that its user hears on top of the one of its kind, which tells it from its relatives.
    std::string accentSound;
    WeaponVisuals defaultWeaponVisuals;
    /// Those of the look in force.
    Ref<Sprite> weaponIcon, phase2Icon;
};
