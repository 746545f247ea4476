#include "presentation/meshes/CombinedLightMaps.h"

#include "engine/describe/Description.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

void SceneMeshCombinerHelper::OnCreate() {
    for (const Ref<MeshRenderer>& renderer : AllInChildren<MeshRenderer>())
        renderer->lightMap = 0;
}

void IgnoreCombineLightmaps::Describe(Description<IgnoreCombineLightmaps>& d) {
    d.Field("lightmapScaleOffset", &IgnoreCombineLightmaps::lightmapScaleOffset);
}

void IgnoreCombineLightmaps::OnStart() {
    MeshRenderer& renderer = *Get<MeshRenderer>();
    renderer.lightMap = 0;
    renderer.lightMapPlace = lightmapScaleOffset;
}
