#pragma once

#include "core/SingletonBehaviour.h"

#include <map>

class Material;

/// What draws a track's sky: the mesh of its sky object, or the engine.
enum class SkyboxType { Cylinder, Skybox };

struct LevelSkybox {
    static void Describe(Description<LevelSkybox>& d);

    /// The scene's place in the project's list.
    int LevelIndex = 0;
    Ref<Material> SkyboxMaterial;
};

/// Knows each track's sky, and how skies are drawn.
class SkyboxController : public SingletonBehaviour<SkyboxController> {
public:
    static void Describe(Description<SkyboxController>& d);

    void OnAwake() override;

    SkyboxType GetSkyboxType() const { return skyboxType; }
    /// Counts from the next track on.
    void ToggleSkyboxType();
    /// Empty, with a line in the log, if the scene has none.
    Ref<Material> GetLevelSkybox(int levelIndex) const;

private:
    SkyboxType skyboxType = SkyboxType::Cylinder;
    std::vector<LevelSkybox> skyboxes;
    std::map<int, Ref<Material>> skyboxDictionary;
};

/// On a race's sky object: lets either its mesh or the engine draw the sky.
class SkyboxHandler : public Component {
public:
    void OnStart() override { InitializeLevelSkybox(); }

    void InitializeLevelSkybox();
};
