/*
 * Strips a built driver down to its rig, and lets authors copy the pose of an accessory's object
 * back into the shared definition, either as its general place or as an override for one head.
 */
#include "presentation/characters/CharacterRef.h"

#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

Ref<SceneObject> CharacterRef::DestroyAllButRig(const Ref<SceneObject>& keeper) {
    // The rig has to leave first, or it would be destroyed together with the root.
    armature->SetParent(keeper, Keep::Local);
    for (const Ref<Renderer>& renderer : armature->AllInChildren<Renderer>(Inactive::Include))
        if (renderer)
            renderer->object->DestroyNow();
    object->Destroy();
    return armature;
}

void AccessoryAdjuster::SetValues() const {
    WriteInto(*accessory);
}

void AccessoryAdjuster::SetOverrideValues(const std::string& headID) const {
    std::vector<AccessoryOverrideSetting>& settings = accessory->overrideSettings;
    auto setting = std::ranges::find(settings, headID, &AccessoryOverrideSetting::pieceID);
    if (setting == settings.end())
        setting = settings.insert(setting, {{}, CharacterPieceType::HEAD, headID});
    WriteInto(*setting);
}

void AccessoryAdjuster::WriteInto(AccessoryPlacement& placement) const {
    placement.tPosition = transform->LocalPosition();
    placement.tRotation = transform->LocalEuler();
    placement.tScale = transform->LocalScale();
}
