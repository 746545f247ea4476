/*
 * Builds what a track scene needs as soon as its object is created, in one of two ways. The race
 * way creates camera, sky, interface and particles and links them to each other. The preview way
 * hangs karts on a camera that follows the track's spline, then removes this object and the scene
 * references. Both first make sure that the managers exist.
 */
#include "race/core/GameInitializer.h"

#include "engine/describe/Description.h"
#include "engine/interface/controls/Button.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/track/MySplineFollower.h"
#include "net/game/GameHelper.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/environment/FollowPosition.h"
#include "presentation/lighting/SkyboxTrigger.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/LevelManager.h"
#include "race/core/SceneReferences.h"
#include "race/ui/RaceIntroController.h"

namespace {

// Gives null for a prefab that isn't set, so callers needn't test for optional ones.
Ref<SceneObject> CreateIfSet(const Ref<SceneObject>& original) {
    return original ? SceneObject::Create(original) : nullptr;
}

/// The others only served to bake the track's light.
void RemoveExtraLights() {
    int count = 0;
    for (const Ref<Light>& light : Scenes::FindAll<Light>()) {
        if (light->object == SceneReferences::Instance()->light)
            continue;
        light->object->Destroy();
        ++count;
    }
    Log::Info(fmt::format("removed {} lights", count));
}

/// Three rows of two, ahead of the camera.
void AddPreviewKarts(const Ref<SceneObject>& follower) {
    constexpr int count = 6;
    const KartManager& karts = *KartManager::Instance();
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> kart = karts.GetVisualKartInstance(karts.GetKart("KART_SPORT"));
        // Integer division puts two karts in each row: numbers 0 and 1 stand at z 12, on either
        // side at x 4 and -4, and numbers 4 and 5 at z 20.
        const int row = i / 2;
        kart->SetParent(follower, Keep::Local);
        kart->transform->SetLocalPosition({i % 2 == 0 ? 4.0f : -4.0f, 2, 12.0f + 4 * row});
        kart->InChildren<KartDef>()->SeatDriver(CharacterBuilder::Instance()->GetRandomCharacter());
    }
}

// Leaves the room before the menu is loaded, in the same order as the exit from a race.
void LeavePreview() {
    GameHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
    LevelManager::Instance()->LoadMenu();
}

} // namespace

void GameInitializer::Describe(Description<GameInitializer>& d) {
    d.Field("cameraPrefab", &GameInitializer::cameraPrefab);
    d.Field("gameUIPrefab", &GameInitializer::gameUIPrefab);
    d.Field("skyboxPrefab", &GameInitializer::skyboxPrefab);
    d.Field("particlesPrefab", &GameInitializer::particlesPrefab);
    d.Field("singletonPrefab", &GameInitializer::singletonPrefab);
    d.Field("enableDebugMode", &GameInitializer::enableDebugMode);
    d.Field("debugCamera", &GameInitializer::debugCamera);
    d.Field("debugCanvas", &GameInitializer::debugCanvas);
}

Ref<SceneObject> GameInitializer::GetChildByName(const Ref<SceneObject>& root, std::string_view name) {
    return root->Find(name);
}

void GameInitializer::OnCreate() {
    if (enableDebugMode)
        InitDebugMode();
    else
        InitGameScene();
}

void GameInitializer::InitGameScene() {
    CreateManagers();
    cameraInstance = SceneObject::Create(cameraPrefab);
    const Ref<Camera> raceCamera = cameraInstance->InChildren<Camera>();
    const Ref<SceneObject> sky = CreateSky(raceCamera->object);
    // The triggers are optional. They are handed the sky even when it is null, which it is without
    // a skybox prefab.
    if (const Ref<SkyboxTriggerController> triggers = Get<SkyboxTriggerController>())
        triggers->Set(sky, raceCamera);
    uiInstance = SceneObject::Create(gameUIPrefab);
    // The intro and the camera come from separate prefabs, so they can only be linked here, once
    // both have been created.
    uiInstance->InChildren<RaceIntroController>()->CameraFollow = cameraInstance->InChildren<CameraFollowController>();
    CreateIfSet(particlesPrefab);
    RemoveExtraLights();
    // What a camera shows can't be clicked through it, which spares a search on every touch.
    for (const Ref<Camera>& camera : Scenes::FindAll<Camera>())
        camera->clicks = ~camera->sees;
}

void GameInitializer::InitDebugMode() {
    CreateManagers();
    const Ref<SceneObject> camera = SceneObject::Create(debugCamera);
    // The prefab can't know the track, so the follower gets the scene's spline here. The karts are
    // children of this camera and so move along with it.
    camera->Get<MySplineFollower>()->splineSampler = SceneReferences::Instance()->defaultSplineSampler;
    AddPreviewKarts(camera);
    CreateSky(camera);
    const Ref<Button> leave = SceneObject::Create(debugCanvas)->InChildren<Button>();
    leave->clicked.Add(leave, LeavePreview);
    // With this object go the managers that would start a race.
    object->SetActive(false);
    object->Destroy();
    // Comes last because the spline sampler above is read through this object.
    SceneReferences::Instance()->object->Destroy();
}

void GameInitializer::CreateManagers() const {
    // LevelManager stands for all the managers of the prefab: if it exists, none are made. As they
    // survive loads, the next scene finds them and doesn't make a second set.
    if (!LevelManager::Instance())
        SceneObject::Create(singletonPrefab)->SurviveLoads();
}

Ref<SceneObject> GameInitializer::CreateSky(const Ref<SceneObject>& follow) const {
    // A missing sky is passed on as null, and there is then nothing to make follow the camera.
    const Ref<SceneObject> sky = CreateIfSet(skyboxPrefab);
    if (sky)
        sky->Get<FollowPosition>()->target = follow->transform;
    return sky;
}
