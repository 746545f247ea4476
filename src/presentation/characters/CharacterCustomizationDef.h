#pragma once

#include "backend/data/Rarity.h"
#include "engine/assets/Asset.h"

class Material;

// The names of the slots are the members of a player's stored "CHARACTER" object.
enum class CharacterPieceType { CHAR, HEAD, HAIR, BODY, LEGS, FEET, HANDS, EXTRA };
enum class AccessoryType { HEADWEAR, EYES, MOUTH, HELMET, MASK, BEARD, SPECIAL, HAT };

/// One of the items that a driver is put together from. Records and other players know it by its name.
class CharacterCustomizationDef : public Asset {
public:
    static void Describe(Description<CharacterCustomizationDef>& d);

    /// Every player owns it.
    bool alwaysUnlocked = false;
    Rarity rarity = Rarity::COMMON;
};

/// A piece of the body. The figure is one mesh, so the piece of the slot BODY dresses all of it.
class CharacterPieceDef : public CharacterCustomizationDef {
public:
    static void Describe(Description<CharacterPieceDef>& d);

    CharacterPieceType type = CharacterPieceType::CHAR;
    Ref<Material> outfit;
};

/// Something that is worn: the object of the same name in the figure.
class AccessoryDef : public CharacterCustomizationDef {
public:
    static void Describe(Description<AccessoryDef>& d);

    AccessoryType type = AccessoryType::HEADWEAR;
};

// Records name both, but they tint nothing: the face is painted into the outfit, and the helmet hides the hair.
class CharacterSkinDef : public CharacterCustomizationDef {};
class CharacterHairColorDef : public CharacterCustomizationDef {};
