#pragma once

#include "engine/math/Shapes.h"
#include "engine/scene/Component.h"
#include "presentation/characters/CharacterCustomizationDef.h"

#include <map>

/// On the root of every built driver: knows its rig and, until it is baked, the objects of its items.
class CharacterRef : public Component {
public:
    /// Holds a driver in every pose.
    static constexpr Box roomToMove{{-1.1f, -0.3f, -1.1f}, {1.1f, 2.3f, 1.1f}};

    /// Destroys the driver but for its bare rig, which goes on playing below `keeper` and can be dressed anew.
    Ref<SceneObject> DestroyAllButRig(const Ref<SceneObject>& keeper);

    Ref<SceneObject> armature;
    std::map<CharacterPieceType, Ref<SceneObject>> pieceSlots;
    std::map<AccessoryType, Ref<SceneObject>> accessorySlots;
};

/// For authors: writes the place that an accessory's object was moved to into its definition.
class AccessoryAdjuster : public Component {
public:
    void SetValues() const;
    /// For drivers with this head only.
    void SetOverrideValues(const std::string& headID) const;

    Ref<AccessoryDef> accessory;

private:
    void WriteInto(AccessoryPlacement& placement) const;
};
