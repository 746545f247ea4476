/*
 * Puts a posed driver into a scene: a soft figure is generated, made hard and set to play its
 * animation, or the whole object is switched off until the first cup is finished.
 */
#include "presentation/characters/NpcCharacter.h"

#include "engine/animation/Animator.h"
#include "engine/describe/Description.h"
#include "presentation/characters/CharacterBuilder.h"
#include "progression/career/FtueCupController.h"

void NpcCharacter::Describe(Description<NpcCharacter>& d) {
    d.Field("characterDef", &NpcCharacter::characterDef);
    d.Field("animation", &NpcCharacter::animation);
}

void NpcCharacter::OnStart() {
    if (!FtueCupController::Instance()->IsFtueCupFinished())
        return object->SetActive(false);
    // GenerateCharacter may have been called before the start; its figure is then used.
    if (!character)
        GenerateCharacter();
    CharacterBuilder::Instance()->GetHardInstance(character);
    character->SetLayer(Layer::Named("player"), true);
    character->InChildren<Animator>()->Play(animation);
}

void NpcCharacter::GenerateCharacter() {
    for (const Ref<SceneObject>& child : object->Children())
        child->DestroyNow();
    character = CharacterBuilder::Instance()->GetSoftInstance(characterDef);
    character->SetParent(object, Keep::Local);
}
