#include "presentation/characters/CharacterBuilder.h"

#include "engine/assets/Assets.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/render/SkinnedRenderer.h"

namespace {

template<class Item>
Ref<Item> Named(const std::vector<Ref<Item>>& items, std::string_view id) {
    for (const Ref<Item>& item : items)
        if (item->name == id)
            return item;
    return {};
}

} // namespace

void CharacterBuilder::Describe(Description<CharacterBuilder>& d) {
    d.Field("figure", &CharacterBuilder::figure);
    d.Field("defaultCharacter", &CharacterBuilder::defaultCharacter);
    d.Field("forceDefaultCharacter", &CharacterBuilder::forceDefaultCharacter);
    d.Field("forceEyesAndMouth", &CharacterBuilder::forceEyesAndMouth);
}

void CharacterBuilder::OnAwake() {
    pieces = Assets::LoadAll<CharacterPieceDef>("CharacterPieceDefs");
    accessories = Assets::LoadAll<AccessoryDef>("AccessoryDefs");
    skins = Assets::LoadAll<CharacterSkinDef>("CharacterSkinDefs");
    hairColors = Assets::LoadAll<CharacterHairColorDef>("CharacterHairColorDefs");
    deck = Assets::LoadAll<CharacterDef>("CharacterDefs");
    std::erase(deck, defaultCharacter);
    Random::looks.Shuffle(deck);
}

Ref<CharacterDef> CharacterBuilder::GetDefaultCharacter() const {
    return Assets::Copy(defaultCharacter);
}

Ref<CharacterDef> CharacterBuilder::GetCharacterDefInstance() const {
    const Ref<CharacterDef> character = Assets::Make<CharacterDef>();
    character->characterSkinDef = defaultCharacter->characterSkinDef;
    return character;
}

Ref<CharacterDef> CharacterBuilder::GetRandomCharacter() {
    return deck.empty() ? defaultCharacter : deck[dealt++ % deck.size()];
}

Ref<CharacterPieceDef> CharacterBuilder::GetPiece(std::string_view id) const {
    return Named(pieces, id);
}

Ref<AccessoryDef> CharacterBuilder::GetAccessory(std::string_view id) const {
    return Named(accessories, id);
}

Ref<CharacterSkinDef> CharacterBuilder::GetCharacterSkin(std::string_view id) const {
    return Named(skins, id);
}

Ref<CharacterHairColorDef> CharacterBuilder::GetCharacterHairColor(std::string_view id) const {
    return Named(hairColors, id);
}

Ref<CharacterPieceDef> CharacterBuilder::GetFirstUnlockedPiece(CharacterPieceType slot) const {
    for (const Ref<CharacterPieceDef>& piece : pieces)
        if (piece->type == slot && piece->alwaysUnlocked)
            return piece;
    return {};
}

Ref<CharacterHairColorDef> CharacterBuilder::GetRandomHairColor() const {
    std::vector<Ref<CharacterHairColorDef>> common = hairColors;
    std::erase_if(common, [](const Ref<CharacterHairColorDef>& color) { return color->rarity != Rarity::COMMON; });
    return common.empty() ? nullptr : common[Random::looks.Int(0, static_cast<int>(common.size()))];
}

bool CharacterBuilder::IsWorn(const SceneObject& part, const CharacterDef& character) const {
    return !GetAccessory(part.name) || Named(character.accessoryDefs, part.name);
}

Ref<SceneObject> CharacterBuilder::GetSoftInstance(const Ref<CharacterDef>& character) const {
    const Ref<CharacterPieceDef> body = character->PieceIn(CharacterPieceType::BODY);
    const Ref<Material> outfit = (body ? body : GetFirstUnlockedPiece(CharacterPieceType::BODY))->outfit;
    Ref<SceneObject> created = SceneObject::Create(figure);
    for (const Ref<SkinnedRenderer>& piece : created->AllInChildren<SkinnedRenderer>(Inactive::Include)) {
        piece->shared = {outfit};
        piece->influences = 2;
        piece->object->SetActive(IsWorn(*piece->object, *character));
    }
    return created;
}

Ref<SceneObject> CharacterBuilder::GetHardInstance(const Ref<CharacterDef>& character,
                                                   const Ref<SceneObject>& softInstance) const {
    for (const Ref<SkinnedRenderer>& piece : softInstance->AllInChildren<SkinnedRenderer>(Inactive::Include))
        if (!IsWorn(*piece->object, *character))
            piece->object->DestroyNow();
    return softInstance;
}

Ref<SceneObject> CharacterBuilder::Build(const Ref<CharacterDef>& character, const Ref<SceneObject>& parent) const {
    Ref<SceneObject> built = GetHardInstance(character, GetSoftInstance(character));
    built->SetParent(parent, Keep::Local);
    built->SetLayer(parent->GetLayer(), true);
    return built;
}
