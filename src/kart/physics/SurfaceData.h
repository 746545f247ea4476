#pragma once

#include "engine/scene/SceneObject.h"

class SurfaceDef;

/// Tells the wheels what the track collider on the same object is made of.
class SurfaceData : public Component {
public:
    static void Describe(Description<SurfaceData>& d);

    /// Empty: the scene's default surface.
    Ref<SurfaceDef> surfaceDef;
    /// The ground moves, and carries karts along with dynamicRoot.
    bool isDynamic = false;
    Ref<Transform> dynamicRoot;
    bool isDriftChallenge = false;
    /// Road triangles are kept at any slope and tested first.
    bool isRoad = false;
};

/// Marks an object that exists only in drift challenges.
class DriftChallengeSurface : public Component {};
