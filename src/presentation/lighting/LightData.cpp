#include "presentation/lighting/LightData.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scenes.h"
#include "race/core/SceneReferences.h"

#include <algorithm>

namespace {

Ref<LightDataAsset> SceneLightData() {
    return SceneReferences::Instance() ? SceneReferences::Instance()->lightData : nullptr;
}

bool TakesLightData(const Material& material) {
    return material.GetShader() && material.GetShader()->IndexOf("_AmbientTexBack") >= 0;
}

} // namespace

void LightDataAsset::Describe(Description<LightDataAsset>& d) {
    d.Field("lightData", &LightDataAsset::lightData);
    d.Field("lightDataFront", &LightDataAsset::lightDataFront);
    d.Field("cameraPosition", &LightDataAsset::cameraPosition);
    d.Field("cameraDepth", &LightDataAsset::cameraDepth);
    d.Field("cameraSize", &LightDataAsset::cameraSize);
}

void LightDataAsset::ApplyTo(Material& material) const {
    material.Set("_CameraData", Vec4{cameraPosition.x, cameraPosition.y, cameraPosition.z, cameraDepth});
    material.Set("_CameraSize", 1 / (2 * cameraSize));
    material.Set("_AmbientTexBack", lightData);
    material.Set("_AmbientTexFront", lightDataFront);
}

void LightDataController::OnDestroy() {
    const LightDataAsset none;
    for (const Ref<Material>& material : litMaterials)
        if (material)
            none.ApplyTo(*material);
}

void LightDataController::SetShaderProperties() {
    const Ref<LightDataAsset> data = SceneLightData();
    if (!data) {
        Log::Error("Lighting data null!");
        return;
    }
    const Vec3 at = data->cameraPosition;
    Log::Info(fmt::format("Lighting camera position: ({}, {}, {})", at.x, at.y, at.z));
    Log::Info(fmt::format("Lighting camera depth: {}", data->cameraDepth));
    for (const Ref<Renderer>& renderer : Scenes::FindAll<Renderer>(Inactive::Include))
        for (const Ref<Material>& material : renderer->shared)
            Light(material);
}

void LightDataController::Light(const Ref<Material>& material) {
    const Ref<LightDataAsset> data = SceneLightData();
    if (!data || !material || !TakesLightData(*material) || std::ranges::count(litMaterials, material) > 0)
        return;
    data->ApplyTo(*material);
    litMaterials.push_back(material);
}
