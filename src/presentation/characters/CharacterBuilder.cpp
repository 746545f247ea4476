#include "presentation/characters/CharacterBuilder.h"

#include "engine/assets/Assets.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/render/SkinnedRenderer.h"
#include "presentation/characters/CharacterDef.h"

namespace {

bool IsWorn(const SceneObject& piece, const CharacterDef& character) {
    return !piece.name.starts_with("Crest") || piece.name == character.crest;
}

} // namespace

void CharacterBuilder::Describe(Description<CharacterBuilder>& d) {
    d.Field("figure", &CharacterBuilder::figure);
    d.Field("defaultCharacter", &CharacterBuilder::defaultCharacter);
}

void CharacterBuilder::OnAwake() {
    characters = Assets::LoadAll<CharacterDef>("CharacterDefs");
    deck = characters;
    std::erase(deck, defaultCharacter);
    Random::looks.Shuffle(deck);
}

Ref<CharacterDef> CharacterBuilder::GetCharacter(std::string_view name) const {
    for (const Ref<CharacterDef>& character : characters)
        if (character->Name() == name)
            return character;
    return defaultCharacter;
}

Ref<CharacterDef> CharacterBuilder::GetRandomCharacter() {
    return deck.empty() ? defaultCharacter : deck[dealt++ % deck.size()];
}

Ref<SceneObject> CharacterBuilder::GetSoftInstance(const Ref<CharacterDef>& character) const {
    Ref<SceneObject> created = SceneObject::Create(figure);
    for (const Ref<SkinnedRenderer>& piece : created->AllInChildren<SkinnedRenderer>(Inactive::Include)) {
        piece->shared = {character->outfit};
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
