#pragma once

#include "engine/scene/Component.h"

#include <string>

class CharacterDef;

/// A driver who stands or sits in a scene and plays one animation. New players see none before their first cup is over.
class NpcCharacter : public Component {
public:
    static void Describe(Description<NpcCharacter>& d);

    void OnStart() override;

    /// Replaces all below it with a soft figure.
    void GenerateCharacter();

    Ref<CharacterDef> characterDef;
    /// A state of the rig's Animator.
    std::string animation;

private:
    Ref<SceneObject> character;
};
