#include "garage/drivers/StandingDriver.h"

#include "engine/animation/Animator.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterRef.h"
#include "presentation/characters/ExpressionController.h"

#include <algorithm>

namespace {

constexpr CharacterReaction customisationReactions[] = {{ExpressionType::Customisation, "character_customisation_1"},
                                                        {ExpressionType::Customisation2, "character_customisation_2"},
                                                        {ExpressionType::Customisation3, "character_customisation_3"},
                                                        {ExpressionType::Customisation4, "character_customisation_4"}};

} // namespace

void StandingDriver::Dress(const Ref<CharacterDef>& look, const Ref<SceneObject>& stand, Layer layer) {
    CharacterBuilder& builder = *CharacterBuilder::Instance();
    const Ref<SceneObject> armature = character ? character->Get<CharacterRef>()->DestroyAllButRig(stand) : nullptr;
    character = builder.GetHardInstance(builder.GetSoftInstance(look, armature), {.characterSelectorInit = !armature});
    character->SetParent(stand, Keep::Local);
    character->SetLayer(layer, true);
}

void StandingDriver::React(ExpressionType type, bool canOverrideReaction) const {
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
