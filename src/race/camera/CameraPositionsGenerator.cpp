#include "race/camera/CameraPositionsGenerator.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "kart/track/SplineSampler.h"
#include "race/core/SceneReferences.h"

#include <algorithm>

void CameraPositionsGenerator::Describe(Description<CameraPositionsGenerator>& d) {
    d.Field("minDistance", &CameraPositionsGenerator::minDistance);
    d.Field("maxDistance", &CameraPositionsGenerator::maxDistance);
    d.Field("distanceFromRoad", &CameraPositionsGenerator::distanceFromRoad);
    d.Field("height", &CameraPositionsGenerator::height);
}

void CameraPositionsGenerator::OnStart() {
    const Ref<SceneReferences>& scene = SceneReferences::Instance();
    if (!scene || !scene->defaultSplineSampler)
        return;

    const SplineSampler& track = *scene->defaultSplineSampler;
    for (float percent = 0; percent <= 1;) {
        const MySplineResult road = track.Evaluate(percent);
        const float side = Random::looks.Int(0, 2) == 0 ? -1 : 1;
        positions.push_back(road.GetPosition() + Cross(road.GetDirection(), Vec3::up) * (side * distanceFromRoad) +
                            Vec3::up * height);
        // At least a thousandth of the track, so that the walk ends whatever was authored.
        percent += std::max(Random::looks.Float(minDistance, maxDistance) / track.SplineLength(), 0.001f);
    }
}
