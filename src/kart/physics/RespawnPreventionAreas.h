#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/SceneObject.h"

#include <vector>

/// A stretch of the lap, as fractions of it. One that starts after its end lies across the start line.
struct NoRespawnZone {
    static void Describe(Description<NoRespawnZone>& d);

    float start = 0;
    float end = 0;
};

/// The stretches of a track where no kart may be put back, such as the gap of a jump. LapCheck asks it.
class RespawnPreventionAreas : public Component {
public:
    static void Describe(Description<RespawnPreventionAreas>& d);

    /// Inside a zone `possibleSpawn` becomes its nearer edge, elsewhere -1.
    bool CanSpawn(float percent, float& possibleSpawn) const;

    std::vector<NoRespawnZone> zones;
};

/// A box that reaches from -1 to 1 on each of its object's axes.
class NoRespawnBounds : public Component {
public:
    bool Contains(Vec3 point) const;
};
