#include "presentation/lighting/LightPlacement.h"

#include "engine/describe/Description.h"
#include "engine/render/Renderer.h"
#include "kart/track/SplineSampler.h"

#include <algorithm>

void LightMapDataSetter::Describe(Description<LightMapDataSetter>& d) {
    d.Field("lightmapIndex", &LightMapDataSetter::lightmapIndex);
    d.Field("lightmapScaleOffset", &LightMapDataSetter::lightmapScaleOffset);
    d.Field("myRenderer", &LightMapDataSetter::myRenderer);
}

void LightMapDataSetter::OnStart() {
    myRenderer->lightMap = lightmapIndex;
    myRenderer->lightMapPlace = lightmapScaleOffset;
}

void LightMapDataSetter::Set(int mapIndex, Vec4 scaleOffset, const Ref<Renderer>& renderer) {
    lightmapIndex = mapIndex;
    lightmapScaleOffset = scaleOffset;
    myRenderer = renderer;
}

void LightProbePlacer::Describe(Description<LightProbePlacer>& d) {
    d.Field("trackSplines", &LightProbePlacer::trackSplines);
    d.Field("samples", &LightProbePlacer::samples);
    d.Field("trackWidth", &LightProbePlacer::trackWidth);
    d.Field("useSplineWidth", &LightProbePlacer::useSplineWidth);
    d.Field("trackEdgeGap", &LightProbePlacer::trackEdgeGap);
    d.Method("PlaceProbes", &LightProbePlacer::PlaceProbes);
}

void LightProbePlacer::PlaceProbes() {
    probePositions.clear();
    for (const Ref<SplineSampler>& spline : trackSplines)
        std::ranges::copy(GetPositionsFromSpline(*spline), std::back_inserter(probePositions));
}

std::vector<Vec3> LightProbePlacer::GetPositionsFromSpline(const SplineSampler& spline) const {
    const auto gap = static_cast<float>(trackEdgeGap);
    std::vector<Vec3> positions;
    for (int i = 0; i < samples; ++i) {
        const MySplineResult place = spline.Evaluate(static_cast<float>(i) / static_cast<float>(samples));
        const float width = useSplineWidth ? place.GetSize() : trackWidth;
        for (const float across : {0.0f, width - gap, width + gap, gap - width, -width - gap})
            positions.push_back(place.GetPosition() + place.GetRight() * across);
    }
    return positions;
}
