#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class Renderer;
class SplineSampler;

/// Gives a renderer its place in one of the scene's light maps.
class LightMapDataSetter : public Component {
public:
    static void Describe(Description<LightMapDataSetter>& d);

    void OnStart() override;

    /// Takes effect when the component starts.
    void Set(int mapIndex, Vec4 scaleOffset, const Ref<Renderer>& renderer);

private:
    int lightmapIndex = 0;
    Vec4 lightmapScaleOffset{1, 1, 0, 0};
    Ref<Renderer> myRenderer;
};

/// An aid for whoever bakes a track: the places at which to measure its light, along the middle of each road and to
/// both sides of each edge.
class LightProbePlacer : public Component {
public:
    static void Describe(Description<LightProbePlacer>& d);

    void PlaceProbes();
    std::vector<Vec3> GetPositionsFromSpline(const SplineSampler& spline) const;

    std::vector<Ref<SplineSampler>> trackSplines;
    int samples = 200;
    float trackWidth = 20;
    bool useSplineWidth = false;
    int trackEdgeGap = 1;
    /// As last placed.
    std::vector<Vec3> probePositions;
};
