#pragma once

#include "core/SingletonBehaviour.h"
#include "presentation/characters/CharacterDef.h"

#include <map>
#include <optional>
#include <string_view>
#include <vector>

class Shader;
class Texture;

struct BakeOptions {
    /// A rigid mesh in the driving pose and without a face, for the distance.
    bool createStatic = false;
    /// One bone for each vertex instead of two, and a smaller atlas.
    bool lowerQuality = false;
    /// The atlas is only as fine as the screen shows a driver who stands in a group.
    bool isInGroup = false;
    /// The bones below the one of this name are folded into it.
    std::string trimBonesFrom{};
    /// Stand idle afterwards, instead of going on with what the rig was playing.
    bool characterSelectorInit = false;
};

/// Knows all drivers and their items and makes their figures, for karts, the podium and menus.
///
/// A figure stands on its origin and faces forward. Its root "Character" has a CharacterRef, and its first child
/// "_Armature" the Animator. A soft one has an object and a material for each item; baked, it is the one mesh
/// "CombinedInstance" with one texture, and eyes and mouth, which an ExpressionController on the root moves.
class CharacterBuilder : public SingletonBehaviour<CharacterBuilder> {
public:
    template<class T>
    using List = std::vector<Ref<T>>;

    static constexpr std::string_view bindPoseState = "Armature|PoseLib";
    static constexpr std::string_view idleState = "character_stand_idle";

    static void Describe(Description<CharacterBuilder>& d);

    void OnAwake() override;

    const List<CharacterPieceDef>& GetCharacterPieces() const { return characterPieces; }
    const List<AccessoryDef>& GetAccessories() const { return accessories; }
    const List<CharacterSkinDef>& GetCharacterSkins() const { return characterSkins; }
    const List<CharacterHairColorDef>& GetHairColors() const { return characterHairColors; }
    /// The icons of all pieces, accessories and skins.
    List<Sprite> GetPropSprites() const;

    // Each is empty when there is no such item.
    Ref<CharacterPieceDef> GetPiece(std::string_view id) const;
    Ref<AccessoryDef> GetAccessory(std::string_view id) const;
    Ref<CharacterSkinDef> GetCharacterSkin(std::string_view id) const;
    Ref<CharacterHairColorDef> GetCharacterHairColor(std::string_view id) const;
    /// Of any kind. It warns of an unknown id.
    Ref<CharacterCustomizationDef> GetCharacterCustomizationDef(std::string_view id) const;
    /// Of a skin or a hair colour.
    std::optional<Color> GetItemColor(std::string_view id) const;
    Ref<CharacterPieceDef> GetFirstUnlockedPiece(CharacterPieceType slot) const;
    /// The first that everybody owns among the pieces, accessories, skins or hair colours, whichever `item` is.
    Ref<CharacterCustomizationDef> GetDefault(const CharacterCustomizationDef& item) const;

    /// A copy, which may be changed.
    Ref<CharacterDef> GetDefaultCharacter() const;
    /// A driver with nothing but the default one's rig and skin.
    Ref<CharacterDef> GetCharacterDefInstance() const;

    // By the items' weights; empty where there is nothing to pick from.
    Ref<CharacterSkinDef> GetRandomSkin() const;
    Ref<CharacterPieceDef> GetRandomPiece(CharacterPieceType slot) const;
    Ref<AccessoryDef> GetRandomAccessory(AccessoryType slot) const;
    /// One of the common ones.
    Ref<CharacterHairColorDef> GetRandomHairColor() const;
    Ref<CharacterDef> GetRandomCharacter() const;
    Ref<CharacterDef> GetFullyRandomCharacter() const;
    /// The look of a computer driver. They are dealt from a shuffled deck, so that a grid shows no twins; new players
    /// meet those of the first cup.
    Ref<CharacterDef> GetRandomLeagueCharacter();
    /// Gives the first cup's drivers back to their deck.
    void InitializeFTUEBotGeneration();

    /// `rig` is one to dress again, see `CharacterRef::DestroyAllButRig`. A `character` without a hair colour gets
    /// the default one when its hair is built.
    Ref<SceneObject> GetSoftInstance(const Ref<CharacterDef>& character, const Ref<SceneObject>& rig = {},
                                     bool hideShoes = false);
    /// Bakes a soft figure in place and returns it.
    Ref<SceneObject> GetHardInstance(const Ref<SceneObject>& figure, const BakeOptions& options = {});
    /// A baked figure below `parent`, on its layer.
    Ref<SceneObject> Build(const Ref<CharacterDef>& character, const Ref<SceneObject>& parent, bool hideShoes = false,
                           const BakeOptions& options = {});

    // These change a soft figure and its `character`; the first two only where the slot holds something.
    void UpdateCharacterPiece(const Ref<CharacterPieceDef>& piece, SceneObject& figure, CharacterDef& character);
    void UpdateAccessoryPiece(const Ref<AccessoryDef>& accessory, SceneObject& figure, CharacterDef& character);
    void UpdateColor(const Ref<CharacterSkinDef>& skin, SceneObject& figure, CharacterDef& character);

    // Magenta, with an error in the log, for one that can't be loaded.
    Ref<Texture> GetCharacterTexture(const std::string& name);
    Ref<Texture> GetCharacterExpressionTexture(const std::string& name);
    /// Baked figures don't need them; soft ones lose them.
    void UnloadCharacterTextures();

    Ref<CharacterDef> defaultCharacter;
    /// The look of the computer drivers in custom races.
    Ref<CharacterDef> customRaceBotDef;
    /// Of baked figures.
    Ref<Shader> CharacterShader;
    /// The pose of a static bake.
    std::string characterSteerAnimatorStateName = "character_steer";
    /// Everybody looks like the default driver, whatever their records say.
    bool forceDefaultCharacter = false;
    /// A record that names no eyes or no mouth gets the default driver's.
    bool forceEyesAndMouth = true;
    /// Bakes eyes and mouth with the rest, so that the face no longer moves.
    bool combineEyesAndMouth = false;
    /// Accessories that are `adjusting` get an AccessoryAdjuster and stay out of the bake.
    bool adjustMode = false;

private:
    using TextureCache = std::map<std::string, Ref<Texture>>;

    static Ref<Texture> LoadInto(TextureCache& cache, const std::string& name);
    void TidyUpAfterBakeInMenu();

    List<CharacterPieceDef> characterPieces;
    List<AccessoryDef> accessories;
    List<CharacterSkinDef> characterSkins;
    List<CharacterHairColorDef> characterHairColors;
    List<CharacterDef> characterDefs, randomLeagueCharacters, ftueCharacters, availableFtueCharacters;
    std::size_t dealtLeagueCharacters = 0;

    TextureCache characterTextures, characterExpressionTextures;
    /// Bakes in the menus since unused assets were last unloaded.
    int renderTextureCounter = 0;
};
