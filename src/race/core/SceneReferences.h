#pragma once

#include "engine/scene/Component.h"

class CameraPathHelper;
class LightDataAsset;
class OcclusionSegmentListContainer;
class ShortcutDef;
class SplineSampler;
class SurfaceDef;
class TextAsset;

/// A track scene's directory: where driving, cameras, computer drivers and the results find what they need of it.
class SceneReferences : public Component {
public:
    static void Describe(Description<SceneReferences>& d);
    /// Empty outside track scenes.
    static const Ref<SceneReferences>& Instance() { return instance; }

    void OnCreate() override;

    /// Without it the wheels ask the engine's colliders.
    Ref<TextAsset> collisionTree;
    Ref<SceneObject> defaultSpline;
    Ref<SplineSampler> defaultSplineSampler;
    /// For ground that names no surface.
    Ref<SurfaceDef> defaultSurface;
    /// The object of the main light, the only one that a race keeps.
    Ref<SceneObject> light;
    /// The meshes below it take the shadow of the player's kart.
    Ref<SceneObject> binaryRoot;
    /// Its position is the centre of the box that karts must stay in, its scale half the size.
    Ref<Transform> driveZone;
    /// Tracks without tunnels need neither.
    Ref<LightDataAsset> lightData;
    Ref<OcclusionSegmentListContainer> occlusionSegments;
    Ref<Transform> podiumLocation;
    /// The intro flies the first two.
    std::vector<Ref<CameraPathHelper>> cameraRuns;
    /// In the order of their starts.
    std::vector<Ref<ShortcutDef>> shortcuts;

private:
    static inline Ref<SceneReferences> instance;
};
