#pragma once

#include "engine/scene/Component.h"

#include <string_view>

/// Gives a track scene what all races share: camera, sky, race display and particles. Sky and particles may be left
/// out. In its preview mode a camera and six karts glide round the track instead.
class GameInitializer : public Component {
public:
    static void Describe(Description<GameInitializer>& d);
    static Ref<SceneObject> GetChildByName(const Ref<SceneObject>& root, std::string_view name);

    void OnCreate() override;

    void InitGameScene();
    void InitDebugMode();

    Ref<SceneObject> cameraPrefab;
    Ref<SceneObject> gameUIPrefab;
    Ref<SceneObject> skyboxPrefab;
    Ref<SceneObject> particlesPrefab;
    /// The process-wide managers, for a scene that is opened before anything has made them.
    Ref<SceneObject> singletonPrefab;
    bool enableDebugMode = false;
    Ref<SceneObject> debugCamera;
    Ref<SceneObject> debugCanvas;

    Ref<SceneObject> cameraInstance;
    Ref<SceneObject> uiInstance;

private:
    void CreateManagers() const;
    Ref<SceneObject> CreateSky(const Ref<SceneObject>& follow) const;
};
