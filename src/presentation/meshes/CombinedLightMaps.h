#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// Above scenery whose meshes were merged and baked together: all of it reads the scene's first light map.
class SceneMeshCombinerHelper : public Component {
public:
    void OnCreate() override;
};

/// For authors, above scenery that was merged.
class MeshCombineObject : public Component {
public:
    /// Shows the single pieces again, and destroys what the merge has made of them.
    void Revert() const;
};

/// On a mesh that was left out of that merge, and has a place of its own in the first light map.
class IgnoreCombineLightmaps : public Component {
public:
    static void Describe(Description<IgnoreCombineLightmaps>& d);

    void OnStart() override;

    Vec4 lightmapScaleOffset;
};
