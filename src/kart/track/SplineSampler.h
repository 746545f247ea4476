#pragma once

#include "engine/scene/Component.h"
#include "kart/track/MySplineResult.h"

#include <span>

/// A curve as evenly spaced samples: a track's centre line, a shortcut, the way of an obstacle or a camera.
/// It tells where a percent lies, and which percent lies nearest to a point.
///
/// In content: {"points": [[x, y, z], ...], "loops": true}, in world space whatever the object's place. The smooth
/// curve through them is sampled once, when they are read.
class SplineSampler : public Component {
public:
    static void Describe(Description<SplineSampler>& d);

    std::vector<Vec3> points;
    /// One for each point, or none: up and 1.
    std::vector<Vec3> normals;
    std::vector<float> sizes;
    bool loops = false;
    /// The least spacing of the samples; it is stretched until it divides the length.
    float uniformDistance = 1;

    /// Call it after changing the fields above.
    void CalculateSamples();

    std::span<const MySplineResult> Samples() const { return uniformSamples; }
    int SampleCount() const { return static_cast<int>(uniformSamples.size()); }
    bool SplineLoops() const { return loops; }
    float SplineLength() const { return splineLength; }

    /// `percent` is clamped to 0..1. All zero without samples.
    MySplineResult Evaluate(float percent) const;
    /// The nearest place within about `from` to `to`. With `to` below `from` the window goes on over the end.
    MySplineResult Project(Vec3 point, float from = 0, float to = 1) const;

    /// `t` tells where it lies, from 0 at `a` to 1 at `b`.
    static Vec3 ClosestPointOnSegment(Vec3 point, Vec3 a, Vec3 b, float& t);

    void OnFieldsRead() override { CalculateSamples(); }

private:
    int NearestCoarseSample(Vec3 point, float from, float to) const;
    int NearestSampleAround(Vec3 point, int centre) const;
    /// Endless for a sample beyond the ends of an open spline.
    float SquaredDistanceTo(Vec3 point, int sample) const;
    int Wrapped(int sample) const;

    std::vector<MySplineResult> uniformSamples;
    float splineLength = 0;
};
