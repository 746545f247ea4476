#include "race/core/SceneReferences.h"

#include "engine/assets/TextAsset.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/track/Raycast.h"
#include "kart/track/SplineSampler.h"
#include "presentation/lighting/LightData.h"
#include "presentation/lighting/Occlusion.h"
#include "race/camera/CameraPathHelper.h"
#include "race/core/ShortcutDef.h"

void SceneReferences::Describe(Description<SceneReferences>& d) {
    d.Field("collisionTree", &SceneReferences::collisionTree);
    d.Field("defaultSpline", &SceneReferences::defaultSpline);
    d.Field("defaultSplineSampler", &SceneReferences::defaultSplineSampler);
    d.Field("defaultSurface", &SceneReferences::defaultSurface);
    d.Field("light", &SceneReferences::light);
    d.Field("binaryRoot", &SceneReferences::binaryRoot);
    d.Field("driveZone", &SceneReferences::driveZone);
    d.Field("lightData", &SceneReferences::lightData);
    d.Field("occlusionSegments", &SceneReferences::occlusionSegments);
    d.Field("podiumLocation", &SceneReferences::podiumLocation);
    d.Field("cameraRuns", &SceneReferences::cameraRuns);
    d.Field("shortcuts", &SceneReferences::shortcuts);
}

void SceneReferences::OnCreate() {
    instance = this;
    if (collisionTree && !OptimizedRaycast::Raycast::InitRaycast(collisionTree))
        collisionTree = nullptr;
}
