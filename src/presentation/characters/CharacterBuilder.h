#pragma once

#include "core/SingletonBehaviour.h"
#include "presentation/characters/CharacterDef.h"

#include <string_view>
#include <vector>

/// Knows all drivers and their items and makes their figures, for karts, the podium and menus. A figure stands on its
/// origin, faces forward and has an Animator.
class CharacterBuilder : public SingletonBehaviour<CharacterBuilder> {
public:
    static void Describe(Description<CharacterBuilder>& d);

    void OnAwake() override;

    /// A copy, which may be changed.
    Ref<CharacterDef> GetDefaultCharacter() const;
    /// A driver with nothing but the default one's skin.
    Ref<CharacterDef> GetCharacterDefInstance() const;
    /// Dealt from a shuffled deck without the default driver, so that a grid shows no twins.
    Ref<CharacterDef> GetRandomCharacter();

    // Each is empty when there is no such item.
    Ref<CharacterPieceDef> GetPiece(std::string_view id) const;
    Ref<AccessoryDef> GetAccessory(std::string_view id) const;
    Ref<CharacterSkinDef> GetCharacterSkin(std::string_view id) const;
    Ref<CharacterHairColorDef> GetCharacterHairColor(std::string_view id) const;
    Ref<CharacterPieceDef> GetFirstUnlockedPiece(CharacterPieceType slot) const;
    /// One of the common ones.
    Ref<CharacterHairColorDef> GetRandomHairColor() const;

    /// A dressed figure that still has every accessory, so that it can be changed.
    Ref<SceneObject> GetSoftInstance(const Ref<CharacterDef>& character) const;
    /// Takes from that figure all that the character doesn't wear.
    Ref<SceneObject> GetHardInstance(const Ref<CharacterDef>& character, const Ref<SceneObject>& softInstance) const;
    Ref<SceneObject> Build(const Ref<CharacterDef>& character, const Ref<SceneObject>& parent) const;

    Ref<SceneObject> figure;
    Ref<CharacterDef> defaultCharacter;
    /// Everybody looks like the default driver, whatever their records say.
    bool forceDefaultCharacter = false;
    /// A record that names no eyes or no mouth gets the default driver's.
    bool forceEyesAndMouth = false;

private:
    bool IsWorn(const SceneObject& part, const CharacterDef& character) const;

    std::vector<Ref<CharacterPieceDef>> pieces;
    std::vector<Ref<AccessoryDef>> accessories;
    std::vector<Ref<CharacterSkinDef>> skins;
    std::vector<Ref<CharacterHairColorDef>> hairColors;
    std::vector<Ref<CharacterDef>> deck;
    std::size_t dealt = 0;
};
