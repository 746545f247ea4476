#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <vector>

/// Draws the spots beside the road from which the race camera watches a kart go by.
class CameraPositionsGenerator : public Component {
public:
    static void Describe(Description<CameraPositionsGenerator>& d);
    void OnStart() override;

    /// The gap between two spots, in metres along the track.
    float minDistance = 50;
    float maxDistance = 100;
    float distanceFromRoad = 10;
    float height = 10;

    std::vector<Vec3> positions;
};
