#pragma once

#include "backend/data/Rarity.h"
#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "engine/math/Vectors.h"

#include <vector>

class Mesh;
class SceneObject;
class Sprite;

// The names of the slots are the members of a player's stored "CHARACTER" object.
enum class CharacterPieceType { CHAR, HEAD, HAIR, BODY, LEGS, FEET, HANDS, EXTRA };
enum class AccessoryType { HEADWEAR, EYES, MOUTH, HELMET, MASK, BEARD, SPECIAL, HAT };

/// One of the items that a driver is put together from. Records and other players know it by its name.
class CharacterCustomizationDef : public Asset {
public:
    static void Describe(Description<CharacterCustomizationDef>& d);

    /// The tint of `menuIcon`.
    virtual Color GetSpriteColor() const { return Color::white; }
    /// Whether its art is on this device.
    virtual bool GetDownloadStatus() const;
    std::string GetLocalizedName() const;

    /// The keys of its own name and of the name of its kind.
    std::string friendlyName, localization;
    /// Empty for the items that no menu offers.
    Ref<Sprite> menuIcon;
    /// Its weight in random picks.
    int probabilityCount = 1;
    /// Every player owns it.
    bool alwaysUnlocked = false;
    Rarity rarity = Rarity::COMMON;
    int orderNumber = 0;
};

/// The art of an item. Textures are named by their address without ".png", and loaded when a driver is built.
class CharacterCustomizationData : public Asset {
public:
    static void Describe(Description<CharacterCustomizationData>& d);

    std::string textureName;
    /// Red is where the skin shows, blue is gloss. May be empty.
    std::string maskTextureName;
};

class CharacterPieceData : public CharacterCustomizationData {
public:
    static void Describe(Description<CharacterPieceData>& d);

    /// A template with a SkinnedRenderer whose bones are named like those of the rig.
    Ref<SceneObject> skinnedMesh;
};

class AccessoryData : public CharacterCustomizationData {
public:
    static void Describe(Description<AccessoryData>& d);

    Ref<Mesh> mesh;
};

/// A piece of the body, which bends with the rig. One without data leaves its slot empty.
class CharacterPieceDef : public CharacterCustomizationDef {
public:
    static void Describe(Description<CharacterPieceDef>& d);

    CharacterPieceType type = CharacterPieceType::CHAR;
    Ref<CharacterPieceData> characterPieceData;
    /// Is built with this one, and takes the place of what is worn in its slot.
    Ref<CharacterPieceDef> forcedPiece;
};

/// Where an accessory sits on its bone.
struct AccessoryPlacement {
    static void Describe(Description<AccessoryPlacement>& d);

    Vec3 tPosition, tRotation, tScale;
};

/// The place of an accessory on a driver who wears a certain piece: a hat on big hair.
struct AccessoryOverrideSetting : AccessoryPlacement {
    static void Describe(Description<AccessoryOverrideSetting>& d);

    CharacterPieceType pieceType = CharacterPieceType::CHAR;
    std::string pieceID;
};

/// Something rigid that is worn on a bone. One without a bone leaves its slot empty.
class AccessoryDef : public CharacterCustomizationDef, public AccessoryPlacement {
public:
    static void Describe(Description<AccessoryDef>& d);

    AccessoryType type = AccessoryType::HEADWEAR;
    Ref<AccessoryData> accessoryData;
    /// Is built with this one, and takes the place of what is worn in its slot.
    Ref<AccessoryDef> forcedAccessory;
    /// The name of the bone.
    std::string location;
    std::vector<AccessoryOverrideSetting> overrideSettings;
    /// The slots that are not built while it is worn.
    std::vector<CharacterPieceType> hidePieceTypes;
    std::vector<AccessoryType> hideAccessoryTypes;
    /// In the builder's adjust mode it can be moved by hand.
    bool adjusting = false;
};

/// Colours the skin: a texture's brightness from `minValue` to `maxValue` leads from the dark tone to the light one.
class CharacterSkinDef : public CharacterCustomizationDef {
public:
    static void Describe(Description<CharacterSkinDef>& d);

    Color GetSpriteColor() const override { return skinColor; }
    bool GetDownloadStatus() const override { return true; }

    Color skinColor{0, 0, 0, 0}, darkTonesColor{0, 0, 0, 0};
    float lightness = 0, saturation = 0, minValue = 0, maxValue = 0;
};

/// Colours hair and beard.
class CharacterHairColorDef : public CharacterCustomizationDef {
public:
    static void Describe(Description<CharacterHairColorDef>& d);

    Color GetSpriteColor() const override { return hairColor; }
    bool GetDownloadStatus() const override { return true; }

    Color hairColor = Color::white;
};
