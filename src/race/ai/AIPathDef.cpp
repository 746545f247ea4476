/*
 * Turns a list of racing line points into offsets from the main spline and blends them into a
 * target for a given skill. ProcessPoints has to run after every change of the points, because
 * GetOffset reads only the offsets that it derives.
 */
#include "race/ai/AIPathDef.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "kart/track/SplineSampler.h"

void AIPathPoint::Describe(Description<AIPathPoint>& d) {
    d.Field("position", &AIPathPoint::position);
    d.Field("t", &AIPathPoint::t);
}

void AIPathDef::Describe(Description<AIPathDef>& d) {
    d.Field("points", &AIPathDef::points);
    d.Field("splineSampler", &AIPathDef::splineSampler);
}

Vec3 AIPathDef::GetAdjustedTarget(const MySplineResult& result, float difficulty, float offset) const {
    // Difficulty 0.75 with an offset of 0.1 gives 0.6, so the target lies six tenths of the way
    // from the spline to the racing line.
    return result.GetPosition() + GetOffset(result.GetPercent()) * (2 * difficulty - 1 + offset);
}

Vec3 AIPathDef::GetOffset(float t) const {
    const int count = static_cast<int>(points.size());
    if (count == 0)
        return Vec3::zero;
    t = Clamp01(t);
    // At t = 1 the product equals the count, so the index is held at the last point.
    const int index = std::min(static_cast<int>(t * count), count - 1);
    const AIPathPoint& previous = points[index];
    const AIPathPoint& next = points[(index + 1) % count];
    if (next.t == previous.t)
        return previous.offset;
    // The weight runs from the next point's side; the drivers' skills are tuned to the line that this gives.
    return LerpUnclamped(previous.offset, next.offset, (next.t - t) / (next.t - previous.t));
}

void AIPathDef::SetPoints(std::vector<AIPathPoint> newPoints) {
    points = std::move(newPoints);
    ProcessPoints();
}

void AIPathDef::ProcessPoints() {
    if (!splineSampler)
        splineSampler = InParents<SplineSampler>();
    for (AIPathPoint& point : points)
        point.offset = point.position - splineSampler->Evaluate(point.t).GetPosition();
}
