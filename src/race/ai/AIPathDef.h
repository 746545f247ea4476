#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class MySplineResult;
class SplineSampler;

struct AIPathPoint {
    static void Describe(Description<AIPathPoint>& d);

    Vec3 position;
    /// The fraction of the spline that it belongs to.
    float t = 0;
    /// From the spline to `position`.
    Vec3 offset;
};

/// A track's racing line, on the object of its main spline. The better a computer driver, the closer it keeps to it.
class AIPathDef : public Component {
public:
    static void Describe(Description<AIPathDef>& d);

    void OnCreate() override { ProcessPoints(); }

    /// Difficulty 1 is on the racing line, 0.5 on the spline, 0 on the line's mirror image; `offset` goes on from
    /// there.
    Vec3 GetAdjustedTarget(const MySplineResult& result, float difficulty, float offset) const;
    /// From the spline to the racing line.
    Vec3 GetOffset(float t) const;
    void SetPoints(std::vector<AIPathPoint> newPoints);

    /// Evenly spread over the lap, in driving order.
    std::vector<AIPathPoint> points;
    /// The nearest at or above this object unless it is set.
    Ref<SplineSampler> splineSampler;

private:
    void ProcessPoints();
};
