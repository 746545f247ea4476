#include "garage/drivers/FtueCharacterSelector.h"

#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterRef.h"
#include "presentation/characters/ExpressionController.h"

#include <algorithm>

namespace {

constexpr std::string_view renderImageLayerName = "3D_UI";
constexpr CharacterReaction customisationReactions[] = {{ExpressionType::Customisation, "character_customisation_1"},
                                                        {ExpressionType::Customisation2, "character_customisation_2"},
                                                        {ExpressionType::Customisation3, "character_customisation_3"},
                                                        {ExpressionType::Customisation4, "character_customisation_4"}};

} // namespace

void FtueCharacterSelector::Describe(Description<FtueCharacterSelector>& d) {
    d.Field("characterRoot", &FtueCharacterSelector::characterRoot, Mark::Required);
}

void FtueCharacterSelector::SetCharacterDef(const Ref<CharacterDef>& look) {
    characterDef = Assets::Copy(look);
}

void FtueCharacterSelector::UpdateSkin(const Ref<CharacterSkinDef>& skin) {
    characterDef->characterSkinDef = skin;
    SpawnCharacter();
}

void FtueCharacterSelector::ShowCustomisationReaction(ExpressionType type, bool canOverrideReaction) {
    const auto reaction = std::ranges::find(customisationReactions, type, &CharacterReaction::ExpressionType);
    if (!character || reaction == std::end(customisationReactions))
        return;
    const Ref<Animator> animator = character->InChildren<Animator>(Inactive::Include);
    if (!animator)
        Log::Error("Could not fetch character animator reference!");
    else if (canOverrideReaction || animator->Current().name == CharacterBuilder::idleState)
        animator->Play(reaction->AnimationStateName, 0, 0);
    else
        Log::Info("CharacterSelector: Animation is already playing, will not trigger new animation.");
    if (const Ref<ExpressionController> face = character->Get<ExpressionController>())
        face->SetExpression(type);
}

// The rig is kept, so that the driver goes on moving through a change of skin.
void FtueCharacterSelector::SpawnCharacter() {
    CharacterBuilder& builder = *CharacterBuilder::Instance();
    const Ref<SceneObject> armature =
        character ? character->Get<CharacterRef>()->DestroyAllButRig(characterRoot) : nullptr;
    character =
        builder.GetHardInstance(builder.GetSoftInstance(characterDef, armature), {.characterSelectorInit = !armature});
    character->SetParent(characterRoot, Keep::Local);
    character->SetLayer(Layer::Named(renderImageLayerName), true);
}
