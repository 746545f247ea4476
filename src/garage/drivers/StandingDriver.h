#pragma once

#include "engine/base/Ref.h"
#include "engine/scene/Layers.h"
#include "presentation/characters/Expressions.h"

class CharacterDef;
class SceneObject;

/// A driver on foot who is being dressed, in the garage or in a new player's first choice.
class StandingDriver {
public:
    /// The rig is kept, so that the driver goes on moving through a change of clothes.
    void Dress(const Ref<CharacterDef>& look, const Ref<SceneObject>& stand, Layer layer);
    /// One of the four `Customisation` types. Without `canOverrideReaction` a movement that is playing goes on.
    void React(ExpressionType type, bool canOverrideReaction = false) const;

    /// Empty until it is first dressed.
    const Ref<SceneObject>& Character() const { return character; }

private:
    Ref<SceneObject> character;
};
