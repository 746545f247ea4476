#pragma once

#include "core/SingletonBehaviour.h"

#include <string_view>
#include <vector>

class CharacterDef;

/// Knows all drivers and makes their figures, for karts, the podium and menus. A figure stands on its origin, faces
/// forward and has an Animator.
class CharacterBuilder : public SingletonBehaviour<CharacterBuilder> {
public:
    static void Describe(Description<CharacterBuilder>& d);

    void OnAwake() override;

    const Ref<CharacterDef>& GetDefaultCharacter() const { return defaultCharacter; }
    /// The default one for an unknown name.
    Ref<CharacterDef> GetCharacter(std::string_view name) const;
    /// Dealt from a shuffled deck without the default driver, so that a grid shows no twins.
    Ref<CharacterDef> GetRandomCharacter();

    /// A dressed figure that still has every crest, so that it can be changed.
    Ref<SceneObject> GetSoftInstance(const Ref<CharacterDef>& character) const;
    /// Takes from that figure all that the character doesn't wear.
    Ref<SceneObject> GetHardInstance(const Ref<CharacterDef>& character, const Ref<SceneObject>& softInstance) const;
    Ref<SceneObject> Build(const Ref<CharacterDef>& character, const Ref<SceneObject>& parent) const;

    Ref<SceneObject> figure;
    Ref<CharacterDef> defaultCharacter;

private:
    std::vector<Ref<CharacterDef>> characters;
    std::vector<Ref<CharacterDef>> deck;
    std::size_t dealt = 0;
};
