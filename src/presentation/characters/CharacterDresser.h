#pragma once

#include "presentation/characters/CharacterCustomizationDef.h"

#include <set>
#include <span>

class CharacterBuilder;
class CharacterDef;
class CharacterRef;
class Material;
class Transform;

/// Puts a driver's items on a soft figure for CharacterBuilder, each as an object with a material of its own.
class CharacterDresser {
public:
    CharacterDresser(CharacterBuilder& builder, SceneObject& figure, CharacterDef& character);

    /// All that the character wears and no accessory hides.
    void Dress(bool hideShoes);
    // These do nothing for an item without art.
    void AddPiece(const CharacterPieceDef& piece);
    void AddAccessory(const Ref<AccessoryDef>& accessory, SceneObject& bone);
    void RepaintSkin();

private:
    void AddOnItsBones(const Ref<AccessoryDef>& accessory, std::span<const Ref<Transform>> bones,
                       const std::set<AccessoryType>& hidden);
    const AccessoryPlacement& PlacementOf(const AccessoryDef& accessory) const;

    Ref<Material> MaterialOf(const CharacterPieceDef& piece);
    Ref<Material> MaterialOf(const AccessoryDef& accessory);
    void SetMask(Material& material, const CharacterCustomizationData& art);
    void SetSkin(Material& material) const;
    Color HairColor();

    CharacterBuilder& builder;
    CharacterRef& built;
    CharacterDef& character;
};
