/*
 * Points merged scenery at the scene's first light map, index 0, and can undo a merge for authors.
 * Renderers below the helper get only the index, while a mesh left out of the merge also sets its
 * own scale and offset.
 */
#include "presentation/meshes/CombinedLightMaps.h"

#include "engine/describe/Description.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "presentation/lighting/LightPlacement.h"

void SceneMeshCombinerHelper::OnCreate() {
    for (const Ref<MeshRenderer>& renderer : AllInChildren<MeshRenderer>())
        renderer->lightMap = 0;
}

void MeshCombineObject::Revert() const {
    // Inactive objects are included because the pieces to show again are switched off. The list is
    // made beforehand, so destroying a parent can leave empty references to its children, hence
    // the check for null.
    for (const Ref<Transform>& each : AllInChildren<Transform>(Inactive::Include)) {
        if (!each || each == transform)
            continue;
        if (!each->object->ActiveSelf())
            each->object->SetActive(true);
        else if (each->Get<LightMapDataSetter>())
            each->object->DestroyNow();
    }
}

void IgnoreCombineLightmaps::Describe(Description<IgnoreCombineLightmaps>& d) {
    d.Field("lightmapScaleOffset", &IgnoreCombineLightmaps::lightmapScaleOffset);
}

void IgnoreCombineLightmaps::OnStart() {
    MeshRenderer& renderer = *Get<MeshRenderer>();
    renderer.lightMap = 0;
    renderer.lightMapPlace = lightmapScaleOffset;
}
