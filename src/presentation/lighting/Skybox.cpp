/*
 * Chooses how a race's sky is drawn and with which material. The controller turns its list of
 * skies into a map when it awakes, and the handler looks up the active scene there when it starts,
 * so the controller has to awake first. If the controller or the material is missing, the handler
 * logs an error and leaves mesh, camera and atmosphere as they were.
 */
#include "presentation/lighting/Skybox.h"

#include "engine/describe/Description.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"

namespace {

void LogMissingSky(int levelIndex) {
    Log::Error(fmt::format("Skybox not found with Level Index: {}", levelIndex));
}

} // namespace

void LevelSkybox::Describe(Description<LevelSkybox>& d) {
    d.Field("LevelIndex", &LevelSkybox::LevelIndex);
    d.Field("SkyboxMaterial", &LevelSkybox::SkyboxMaterial);
}

void SkyboxController::Describe(Description<SkyboxController>& d) {
    d.Field("skyboxType", &SkyboxController::skyboxType);
    d.Field("skyboxes", &SkyboxController::skyboxes);
    d.Method("ToggleSkyboxType", &SkyboxController::ToggleSkyboxType);
}

void SkyboxController::OnAwake() {
    // `emplace` does not overwrite, so the first entry for a scene wins: of (3, A) and (3, B),
    // scene 3 gets A, and B is only reported.
    for (const LevelSkybox& sky : skyboxes)
        if (!skyboxDictionary.emplace(sky.LevelIndex, sky.SkyboxMaterial).second)
            Log::Error(fmt::format("The scene {} has more than one sky", sky.LevelIndex));
}

void SkyboxController::ToggleSkyboxType() {
    skyboxType = skyboxType == SkyboxType::Cylinder ? SkyboxType::Skybox : SkyboxType::Cylinder;
}

Ref<Material> SkyboxController::GetLevelSkybox(int levelIndex) const {
    if (const auto found = skyboxDictionary.find(levelIndex); found != skyboxDictionary.end())
        return found->second;
    LogMissingSky(levelIndex);
    return {};
}

void SkyboxHandler::InitializeLevelSkybox() {
    const Ref<SkyboxController>& skies = SkyboxController::Instance();
    if (!skies) {
        Log::Error("SkyboxController is null!");
        return;
    }
    const Ref<Material> material = skies->GetLevelSkybox(Scenes::ActiveIndex());
    if (!material) {
        LogMissingSky(Scenes::ActiveIndex());
        return;
    }
    // Mesh and engine sky exclude each other, so both switches hang on this one value. The
    // atmosphere gets the material only when the engine draws.
    const bool drawsItself = skies->GetSkyboxType() == SkyboxType::Cylinder;
    Get<MeshRenderer>()->SetEnabled(drawsItself);
    Camera::Main()->clear = drawsItself ? Camera::Clear::Depth : Camera::Clear::Sky;
    if (!drawsItself)
        Scenes::FindFirst<Atmosphere>()->sky = material;
    Log::Info(fmt::format("{} Skybox: {}", drawsItself ? "Cylinder" : "Default", material->name));
}
