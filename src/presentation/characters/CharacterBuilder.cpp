/*
 * Holds the lists of all character definitions and turns them into figures. `OnAwake` loads the
 * lists, and the lookups and random picks only search them. `GetSoftInstance` dresses a rig
 * through `CharacterDresser`, `GetHardInstance` bakes the result in place through
 * `CharacterBaker`, and `Build` does both and hangs the figure below a parent. Textures are loaded
 * on demand into two caches, of which only the one for character textures is emptied, by hand or
 * after bakes in the menus.
 */
#include "presentation/characters/CharacterBuilder.h"

#include "engine/assets/Assets.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "presentation/characters/CharacterBaker.h"
#include "presentation/characters/CharacterDresser.h"
#include "presentation/characters/CharacterRef.h"
#include "progression/career/FtueCupController.h"
#include "race/core/LevelManager.h"
#include "startup/assets/AssetManager.h"

namespace {

// Both are the last value still allowed: the 20th cached texture empties the cache, and the 8th
// bake unloads unused assets.
constexpr std::size_t mostTexturesInMenus = 19;
constexpr int mostBakesWithoutUnloading = 7;

// Tests the items in list order and stops at the first match, which `WeightedPick` relies on
// because its test counts down. Empty if nothing matches.
template<class Item, class Test>
Ref<Item> FirstThat(const std::vector<Ref<Item>>& items, Test test) {
    for (const Ref<Item>& item : items)
        if (test(*item))
            return item;
    return {};
}

// Takes the list by value, so the caller's own stays whole while the copy is thinned out.
template<class Item, class Test>
std::vector<Ref<Item>> AllThat(std::vector<Ref<Item>> items, Test test) {
    std::erase_if(items, [&](const Ref<Item>& item) { return !test(*item); });
    return items;
}

// An id is the asset's exact name. Of two items with the same name the first is found.
template<class Item>
Ref<Item> Named(const std::vector<Ref<Item>>& items, std::string_view id) {
    return FirstThat(items, [&](const Item& item) { return item.name == id; });
}

template<class Item>
Ref<Item> FirstUnlocked(const std::vector<Ref<Item>>& items) {
    return FirstThat(items, [](const Item& item) { return item.alwaysUnlocked; });
}

// Each item is equally likely, whatever its weight. The upper bound of `Int` is exclusive, so the
// size itself is never drawn.
template<class Item>
Ref<Item> AnyOf(const std::vector<Ref<Item>>& items) {
    return items.empty() ? nullptr : items[Random::looks.Int(0, static_cast<int>(items.size()))];
}

/// Empty if none has any weight.
template<class Item>
Ref<Item> WeightedPick(const std::vector<Ref<Item>>& items) {
    int total = 0;
    for (const Ref<Item>& item : items)
        total += item->probabilityCount;
    // With weights 2, 0 and 3 the total is 5. A draw of 3 falls to 1 at the first item, stays 1 at
    // the second and drops to -2 at the third, which is picked. An item of weight 0 can't be
    // picked, since it never takes the rest below zero.
    int rest = Random::looks.Int(0, total);
    return FirstThat(items, [&](const Item& item) { return (rest -= item.probabilityCount) < 0; });
}

// For slots that shouldn't stay bare: if no item has any weight, the last one is taken. Only an
// empty list gives nothing.
template<class Item>
Ref<Item> WeightedPickOrLast(const std::vector<Ref<Item>>& items) {
    const Ref<Item> picked = WeightedPick(items);
    return picked || items.empty() ? picked : items.back();
}

// The entry itself stays in the map, and asking for a slot that isn't there adds an empty one.
template<class Item>
void DestroyItemIn(std::map<Item, Ref<SceneObject>>& slots, Item slot) {
    if (const Ref<SceneObject> built = slots[slot])
        built->Destroy();
}

} // namespace

void CharacterBuilder::Describe(Description<CharacterBuilder>& d) {
    // Required because the factory methods below read its rig, skin and items without testing for
    // it.
    d.Field("defaultCharacter", &CharacterBuilder::defaultCharacter, Mark::Required);
    d.Field("customRaceBotDef", &CharacterBuilder::customRaceBotDef);
    d.Field("CharacterShader", &CharacterBuilder::CharacterShader);
    d.Field("characterSteerAnimatorStateName", &CharacterBuilder::characterSteerAnimatorStateName);
    d.Field("forceDefaultCharacter", &CharacterBuilder::forceDefaultCharacter);
    d.Field("forceEyesAndMouth", &CharacterBuilder::forceEyesAndMouth);
    d.Field("combineEyesAndMouth", &CharacterBuilder::combineEyesAndMouth);
    d.Field("adjustMode", &CharacterBuilder::adjustMode);
}

void CharacterBuilder::OnAwake() {
    characterPieces = Assets::LoadAll<CharacterPieceDef>("CharacterPieceDefs");
    accessories = Assets::LoadAll<AccessoryDef>("AccessoryDefs");
    characterSkins = Assets::LoadAll<CharacterSkinDef>("CharacterSkinDefs");
    characterHairColors = Assets::LoadAll<CharacterHairColorDef>("CharacterHairColorDefs");
    characterDefs = Assets::LoadAll<CharacterDef>("CharacterDefs");
    ftueCharacters = Assets::LoadAll<CharacterDef>("FTUECharacterDefs");
    randomLeagueCharacters = Assets::LoadAll<CharacterDef>("GeneratedCharacterDefs");
    // Shuffled once here, after which `GetRandomLeagueCharacter` deals from it in order. The deck
    // of the first cup is not filled here but by `InitializeFTUEBotGeneration`.
    Random::looks.Shuffle(randomLeagueCharacters);
}

std::vector<Ref<Sprite>> CharacterBuilder::GetPropSprites() const {
    List<Sprite> sprites;
    // Generic, since the three lists hold different types. Items without an icon are skipped, so a
    // sprite's index says nothing about its item's.
    const auto addIconsOf = [&](const auto& items) {
        for (const auto& item : items)
            if (item->menuIcon)
                sprites.push_back(item->menuIcon);
    };
    addIconsOf(characterPieces);
    addIconsOf(accessories);
    addIconsOf(characterSkins);
    return sprites;
}

Ref<CharacterPieceDef> CharacterBuilder::GetPiece(std::string_view id) const {
    return Named(characterPieces, id);
}

Ref<AccessoryDef> CharacterBuilder::GetAccessory(std::string_view id) const {
    return Named(accessories, id);
}

Ref<CharacterSkinDef> CharacterBuilder::GetCharacterSkin(std::string_view id) const {
    return Named(characterSkins, id);
}

Ref<CharacterHairColorDef> CharacterBuilder::GetCharacterHairColor(std::string_view id) const {
    return Named(characterHairColors, id);
}

Ref<CharacterCustomizationDef> CharacterBuilder::GetCharacterCustomizationDef(std::string_view id) const {
    // All four kinds are searched at once, and the order settles an id used twice: a piece comes
    // before an accessory, then a skin, then a hair colour.
    const Ref<CharacterCustomizationDef> ofEachKind[] = {GetPiece(id), GetAccessory(id), GetCharacterSkin(id),
                                                         GetCharacterHairColor(id)};
    for (const Ref<CharacterCustomizationDef>& item : ofEachKind)
        if (item)
            return item;
    Log::Warning(fmt::format("Could not find character customization definition with ID: {}", id));
    return {};
}

// Pieces, accessories and unknown ids give no colour, and unlike `GetCharacterCustomizationDef`
// this logs no warning.
std::optional<Color> CharacterBuilder::GetItemColor(std::string_view id) const {
    if (const Ref<CharacterSkinDef> skin = GetCharacterSkin(id))
        return skin->skinColor;
    if (const Ref<CharacterHairColorDef> hair = GetCharacterHairColor(id))
        return hair->hairColor;
    return std::nullopt;
}

Ref<CharacterPieceDef> CharacterBuilder::GetFirstUnlockedPiece(CharacterPieceType slot) const {
    return FirstThat(characterPieces, [&](auto& piece) { return piece.type == slot && piece.alwaysUnlocked; });
}

// The item's dynamic type alone chooses the list. A piece's slot plays no part;
// `GetFirstUnlockedPiece` is the one that heeds it.
Ref<CharacterCustomizationDef> CharacterBuilder::GetDefault(const CharacterCustomizationDef& item) const {
    if (dynamic_cast<const CharacterPieceDef*>(&item))
        return FirstUnlocked(characterPieces);
    if (dynamic_cast<const AccessoryDef*>(&item))
        return FirstUnlocked(accessories);
    if (dynamic_cast<const CharacterSkinDef*>(&item))
        return FirstUnlocked(characterSkins);
    if (dynamic_cast<const CharacterHairColorDef*>(&item))
        return FirstUnlocked(characterHairColors);
    return {};
}

// The lists are copied but the items in them are shared, so a caller may swap items but not alter
// them. The hair colour is left unset, to be filled in when the hair is built.
Ref<CharacterDef> CharacterBuilder::GetDefaultCharacter() const {
    const Ref<CharacterDef> character = GetCharacterDefInstance();
    character->characterPieceDefs = defaultCharacter->characterPieceDefs;
    character->accessoryDefs = defaultCharacter->accessoryDefs;
    return character;
}

Ref<CharacterDef> CharacterBuilder::GetCharacterDefInstance() const {
    const Ref<CharacterDef> character = Assets::Make<CharacterDef>();
    character->characterRig = defaultCharacter->characterRig;
    character->characterSkinDef = defaultCharacter->characterSkinDef;
    return character;
}

Ref<CharacterSkinDef> CharacterBuilder::GetRandomSkin() const {
    return WeightedPickOrLast(characterSkins);
}

// Filtered by slot before the draw, so the weights count only against others of the same slot.
Ref<CharacterPieceDef> CharacterBuilder::GetRandomPiece(CharacterPieceType slot) const {
    return WeightedPickOrLast(AllThat(characterPieces, [&](auto& piece) { return piece.type == slot; }));
}

// Unlike a piece, an accessory has no fallback: if none of the type has any weight, the driver
// goes without.
Ref<AccessoryDef> CharacterBuilder::GetRandomAccessory(AccessoryType slot) const {
    return WeightedPick(AllThat(accessories, [&](auto& accessory) { return accessory.type == slot; }));
}

// Drawn evenly among the common colours, without their weights. If there are none, it is the
// default driver's colour.
Ref<CharacterHairColorDef> CharacterBuilder::GetRandomHairColor() const {
    const Ref<CharacterHairColorDef> common =
        AnyOf(AllThat(characterHairColors, [](auto& color) { return color.rarity == Rarity::COMMON; }));
    return common ? common : defaultCharacter->characterHairColor;
}

Ref<CharacterDef> CharacterBuilder::GetRandomCharacter() const {
    return AnyOf(characterDefs);
}

// The skin is drawn anew over the default one, while the hair colour stays unset. A slot with no
// piece to offer is left out, so the lists hold no empty entries.
Ref<CharacterDef> CharacterBuilder::GetFullyRandomCharacter() const {
    using enum CharacterPieceType;
    const Ref<CharacterDef> character = GetCharacterDefInstance();
    character->characterName = "RandomCharacter";
    character->characterSkinDef = GetRandomSkin();
    for (const CharacterPieceType slot : {HEAD, HAIR, BODY, LEGS, FEET, HANDS})
        if (Ref<CharacterPieceDef> piece = GetRandomPiece(slot))
            character->characterPieceDefs.push_back(std::move(piece));
    if (Ref<AccessoryDef> headwear = GetRandomAccessory(AccessoryType::HEADWEAR))
        character->accessoryDefs.push_back(std::move(headwear));
    return character;
}

Ref<CharacterDef> CharacterBuilder::GetRandomLeagueCharacter() {
    // The counter only goes up and wraps by the remainder. With 3 characters the deals are 0, 1, 2
    // and then 0 again, so twins appear only once the deck has been gone through.
    if (FtueCupController::Instance()->IsFtueCupFinished() && !randomLeagueCharacters.empty())
        return randomLeagueCharacters[dealtLeagueCharacters++ % randomLeagueCharacters.size()];
    // Each driver drawn is taken out of the deck, so nobody is met twice until it runs out. This
    // branch also serves when the league deck is empty.
    if (const Ref<CharacterDef> unmet = AnyOf(availableFtueCharacters)) {
        std::erase(availableFtueCharacters, unmet);
        return unmet;
    }
    // Reached when more drivers are asked for than the deck holds, or before it was first filled.
    // The result is empty if no first-cup characters were loaded at all.
    Log::Error("Not enough FTUE characters, generating possibly a duplicate FTUE character!");
    return AnyOf(ftueCharacters);
}

// Must be called before the first cup's drivers are dealt, and again for each new grid. Drivers
// already dealt go back in as well.
void CharacterBuilder::InitializeFTUEBotGeneration() {
    availableFtueCharacters = ftueCharacters;
}

Ref<SceneObject> CharacterBuilder::GetSoftInstance(const Ref<CharacterDef>& character, const Ref<SceneObject>& rig,
                                                   bool hideShoes) {
    const Ref<SceneObject> figure = SceneObject::CreateEmpty("Character");
    const Ref<SceneObject> armature = rig ? rig : SceneObject::Create(character->characterRig);
    const Transform& authored = *character->characterRig->transform;
    armature->name = "_Armature";
    armature->SetParent(figure, Keep::Local);
    // A rig that is used again may have been moved, so it gets back the pose of the prefab it came
    // from.
    armature->transform->SetLocalPose(authored.LocalPosition(), authored.LocalRotation(), authored.LocalScale());
    // Before dressing, so that the figure has its slots. The baker and the update methods find rig
    // and slots through this component too.
    figure->Add<CharacterRef>()->armature = armature;
    CharacterDresser(*this, *figure, *character).Dress(hideShoes);
    return figure;
}

Ref<SceneObject> CharacterBuilder::GetHardInstance(const Ref<SceneObject>& figure, const BakeOptions& options) {
    if (!figure) {
        Log::Error("Cannot create hard instance from null object!");
        return {};
    }
    CharacterBaker(*this, *figure, options).Bake();
    // With no level manager yet, the game counts as being in the menus. During races nothing is
    // tidied up here, so a bake there never sets off an unload.
    if (const Ref<LevelManager>& levels = LevelManager::Instance(); !levels || levels->IsMainMenuOrStartup())
        TidyUpAfterBakeInMenu();
    return figure;
}

Ref<SceneObject> CharacterBuilder::Build(const Ref<CharacterDef>& character, const Ref<SceneObject>& parent,
                                         bool hideShoes, const BakeOptions& options) {
    const Ref<SceneObject> figure = GetHardInstance(GetSoftInstance(character, {}, hideShoes), options);
    figure->SetParent(parent, Keep::Local);
    // Only after the bake, which puts the combined mesh on the garage layer. Passing it down to
    // all children brings that mesh onto the parent's layer.
    figure->SetLayer(parent->GetLayer(), true);
    return figure;
}

void CharacterBuilder::UpdateCharacterPiece(const Ref<CharacterPieceDef>& piece, SceneObject& figure,
                                            CharacterDef& character) {
    auto& slots = figure.Get<CharacterRef>()->pieceSlots;
    // Finds the place of the piece now worn in that slot, so that the new one takes over the same
    // position in the list. If nothing is worn or built there, neither figure nor record changes.
    const auto worn = std::ranges::find(character.characterPieceDefs, character.PieceIn(piece->type));
    if (worn == character.characterPieceDefs.end() || !slots.contains(piece->type))
        return;
    DestroyItemIn(slots, piece->type);
    *worn = piece;
    // The old object is gone from the slot and the record already names the new piece when the
    // dresser builds it.
    CharacterDresser(*this, figure, character).AddPiece(*piece);
}

void CharacterBuilder::UpdateAccessoryPiece(const Ref<AccessoryDef>& accessory, SceneObject& figure,
                                            CharacterDef& character) {
    const auto worn = std::ranges::find(character.accessoryDefs, character.AccessoryIn(accessory->type));
    if (worn == character.accessoryDefs.end())
        return;
    DestroyItemIn(figure.Get<CharacterRef>()->accessorySlots, accessory->type);
    *worn = accessory;
    // `location` names the bone to hang it on. If the rig has no such bone, the record has changed
    // all the same, but nothing is built.
    if (const Ref<SceneObject> bone = figure.Find(accessory->location))
        CharacterDresser(*this, figure, character).AddAccessory(accessory, *bone);
}

void CharacterBuilder::UpdateColor(const Ref<CharacterSkinDef>& skin, SceneObject& figure, CharacterDef& character) {
    // First the record, as the dresser is given only the character and takes the new skin from
    // there.
    character.characterSkinDef = skin;
    CharacterDresser(*this, figure, character).RepaintSkin();
}

Ref<Texture> CharacterBuilder::GetCharacterTexture(const std::string& name) {
    return LoadInto(characterTextures, name);
}

Ref<Texture> CharacterBuilder::GetCharacterExpressionTexture(const std::string& name) {
    return LoadInto(characterExpressionTextures, name);
}

Ref<Texture> CharacterBuilder::LoadInto(TextureCache& cache, const std::string& name) {
    // An entry without a texture counts as unknown and is loaded again.
    if (const auto known = cache.find(name); known != cache.end() && known->second)
        return known->second;
    if (const Ref<Texture> loaded = AssetManager::LoadByAddress<Texture>(name, ".png"))
        return cache[name] = loaded;

    Log::Error(fmt::format("Can't load texture {} from resources!\n"
                           "Has the texture moved or is character piece updated?",
                           name));
    constexpr int side = 4;
    return Texture::Create(side, side, std::vector<Color32>(side * side, Color{1, 0, 1, 1}));
}

void CharacterBuilder::UnloadCharacterTextures() {
    // The cache is emptied before the first release, so it never holds a released texture. The
    // name is both the key and the address it was loaded by. Expression textures stay, since the
    // living face of a baked figure still changes between them.
    for (const auto& [name, texture] : std::exchange(characterTextures, {}))
        AssetManager::ReleaseAsset(name);
}

// In the garage every click bakes anew, and nothing else would ever free what was tried on.
void CharacterBuilder::TidyUpAfterBakeInMenu() {
    // Before the count below, so that when a bake triggers both, the textures let go here can be
    // freed by the same unload.
    if (characterTextures.size() > mostTexturesInMenus)
        UnloadCharacterTextures();
    if (++renderTextureCounter > mostBakesWithoutUnloading) {
        Assets::UnloadUnused();
        renderTextureCounter = 0;
    }
}
