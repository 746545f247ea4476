/*
 * Turns a few authored points into evenly spaced samples and answers queries from those alone.
 * `CalculateSamples` builds a temporary `AuthoredCurve`, which measures the smooth curve by short
 * chords and then gives the place at a distance. `Evaluate` blends the two samples around a
 * percent. `Project` narrows down from a coarse scan to the nearest sample and then to a segment
 * beside it, and hands the percent found there to `Evaluate`. Changed fields have no effect on the
 * samples until `CalculateSamples` runs again.
 */
#include "kart/track/SplineSampler.h"

#include "engine/describe/Description.h"
#include "kart/track/Spline.h"

#include <algorithm>

namespace {

/// A projection first looks at one sample in so many.
constexpr int coarseStride = 7;
/// Lengths are measured along so many chords between two points.
constexpr int chordsPerSpan = 16;
// Keeps a spacing of zero or less from dividing the length by zero or giving a negative number of
// steps.
constexpr float leastSpacing = 0.01f;

MySplineResult Blend(const MySplineResult& a, const MySplineResult& b, float weight, float percent) {
    return {Lerp(a.GetPosition(), b.GetPosition(), weight), Lerp(a.GetNormal(), b.GetNormal(), weight),
            Lerp(a.GetDirection(), b.GetDirection(), weight), Lerp(a.GetSize(), b.GetSize(), weight), percent};
}

/// Not a number counts as 0, so that no index is made of it.
float Fraction(float percent) {
    return percent > 0 ? std::min(percent, 1.0f) : 0;
}

/// The smooth curve through a sampler's points.
class AuthoredCurve {
public:
    // Needs at least one point. It keeps a reference to the sampler, so it must not outlive it.
    explicit AuthoredCurve(const SplineSampler& source)
        : source(source), count(static_cast<int>(source.points.size())) {
        const int spans = source.SplineLoops() ? count : count - 1;
        Vec3 previous = source.points.front();
        for (int chord = 1; chord <= spans * chordsPerSpan; ++chord) {
            const Vec3 next = At(static_cast<float>(chord) / chordsPerSpan, 0).GetPosition();
            lengths.push_back(lengths.back() + Distance(previous, next));
            previous = next;
        }
    }

    float Length() const { return static_cast<float>(lengths.back()); }

    MySplineResult AtDistance(double distance, float percent) const {
        // Finds the first chord end beyond `distance`; the entries before it, less one, are the
        // whole chords passed. With lengths 0, 2, 4 and distance 3 that is 1, plus (3 - 2) / (4 -
        // 2), so 1.5 chords. The divisor can't be zero, as `*next` is greater than `distance` and
        // `next[-1]` is not. At the full length there is no such entry and all chords count.
        const auto next = std::ranges::upper_bound(lengths, distance);
        double chords = static_cast<double>(next - lengths.begin() - 1);
        if (next != lengths.end())
            chords += (distance - next[-1]) / (*next - next[-1]);
        return At(static_cast<float>(chords / chordsPerSpan), percent);
    }

private:
    // On a loop of 5 points, -1 becomes 4 and 5 becomes 0. On an open curve the ends repeat, so
    // the tangent there looks only towards the one neighbour.
    int Index(int point) const { return source.SplineLoops() ? (point + count) % count : Clamp(point, 0, count - 1); }
    Vec3 Point(int point) const { return source.points[Index(point)]; }
    Vec3 Tangent(int point) const { return Normalise(Point(point + 1) - Point(point - 1)); }

    template<class T>
    T Between(const std::vector<T>& values, T otherwise, int span, float t) const {
        return std::ssize(values) == count ? Lerp(values[Index(span)], values[Index(span + 1)], t) : otherwise;
    }

    /// `place` counts points: 1.5 is midway between the second and the third.
    MySplineResult At(float place, float percent) const {
        // The last place belongs to the end of the last span, not to the start of one beyond it:
        // with 4 open points, place 3 gives span 2 and t = 1. A loop has one span more, from the
        // last point back to the first.
        const int span = std::min(static_cast<int>(place), source.SplineLoops() ? count - 1 : std::max(count - 2, 0));
        const float t = place - static_cast<float>(span);
        const Vec3 from = Point(span), to = Point(span + 1);
        // Control points a third of the way along the tangents make neighbouring spans meet in the
        // same direction.
        const float reach = Distance(from, to) / 3;
        // About its own start, where the small steps that give the direction aren't lost to rounding.
        const CubicSpline curve({}, Tangent(span) * reach, to - from - Tangent(span + 1) * reach, to - from);
        return {from + curve.GetPoint(t), Normalise(Between(source.normals, Vec3::up, span, t)), curve.GetDirection(t),
                Between(source.sizes, 1.0f, span, t), percent};
    }

    const SplineSampler& source;
    int count;
    /// From the start to the end of each chord.
    std::vector<double> lengths{0};
};

} // namespace

void SplineSampler::Describe(Description<SplineSampler>& d) {
    d.Field("points", &SplineSampler::points);
    d.Field("normals", &SplineSampler::normals);
    d.Field("sizes", &SplineSampler::sizes);
    d.Field("loops", &SplineSampler::loops);
    d.Field("uniformDistance", &SplineSampler::uniformDistance);
}

void SplineSampler::CalculateSamples() {
    uniformSamples.clear();
    splineLength = 0;
    if (points.empty())
        return;
    const AuthoredCurve curve(*this);
    splineLength = curve.Length();
    // Rounding down stretches the spacing: a length of 10.5 at spacing 1 gives 10 steps of 1.05,
    // hence 11 samples on an open curve and 10 on a loop.
    const int steps = std::max(FloorToInt(splineLength / std::max(uniformDistance, leastSpacing)), 1);
    // A loop's end is its first sample.
    const int count = loops ? steps : steps + 1;
    for (int sample = 0; sample < count; ++sample) {
        // Divided by the number of samples, not of steps, because `Evaluate` and `Project` convert
        // between percent and sample index by that same number.
        const float percent = static_cast<float>(sample) / static_cast<float>(count);
        uniformSamples.push_back(curve.AtDistance(static_cast<double>(splineLength) * sample / steps, percent));
    }
}

MySplineResult SplineSampler::Evaluate(float percent) const {
    if (uniformSamples.empty())
        return {};
    const float place = Fraction(percent) * static_cast<float>(SampleCount());
    const int before = Wrapped(static_cast<int>(place)), after = Wrapped(before + 1);
    const MySplineResult &a = uniformSamples[before], &b = uniformSamples[after];
    if (before == after)
        return a;
    const float weight = place - Floor(place);
    // From a loop's last sample the percent must rise to 1, not fall back to the first sample's 0.
    // With 10 samples, place 9.5 gives midway between 0.9 and 1, which is 0.95.
    return Blend(a, b, weight, Lerp(a.GetPercent(), after < before ? 1 : b.GetPercent(), weight));
}

MySplineResult SplineSampler::Project(Vec3 point, float from, float to) const {
    if (SampleCount() < 2)
        return Evaluate(0);
    const int nearest = NearestSampleAround(point, NearestCoarseSample(point, Fraction(from), Fraction(to)));
    // Beyond the ends of an open spline the distance is infinite, so the segment chosen always
    // lies between two real samples. At the last sample it is the one before.
    const bool liesBefore = SquaredDistanceTo(point, nearest + 1) > SquaredDistanceTo(point, nearest - 1);
    const int base = liesBefore ? Wrapped(nearest - 1) : nearest;
    float t = 0;
    ClosestPointOnSegment(point, uniformSamples[base].GetPosition(), uniformSamples[Wrapped(base + 1)].GetPosition(),
                          t);
    return Evaluate((t + static_cast<float>(base)) / static_cast<float>(SampleCount()));
}

Vec3 SplineSampler::ClosestPointOnSegment(Vec3 point, Vec3 a, Vec3 b, float& t) {
    // If `a` and `b` coincide, 0 / 0 is not a number, which `Fraction` turns into 0, and the
    // result is `a`.
    t = Fraction(Dot(point - a, b - a) / SquaredDistance(a, b));
    return Lerp(a, b, t);
}

int SplineSampler::NearestCoarseSample(Vec3 point, float from, float to) const {
    const int count = SampleCount();
    const int first = static_cast<int>(from * static_cast<float>(count)) % count;
    // A `to` of 1 needs its own case: the wrapped index would be 1, and a scan of the whole spline
    // would end there. With 100 samples, 0.75 to 0.25 gives 75 and 26, scanned as 75 to 99 and
    // then 0 to 26.
    const int last = to == 1 ? count - 1 : (static_cast<int>(to * static_cast<float>(count)) + 1) % count;
    int nearest = first;
    float least = infinity;
    const auto scan = [&](int start, int end) {
        for (int sample = start; sample <= end; sample += coarseStride) {
            if (const float distance = SquaredDistance(point, uniformSamples[sample].GetPosition()); distance < least) {
                least = distance;
                nearest = sample;
            }
        }
    };
    scan(first, last < first ? count - 1 : last);
    if (last < first)
        scan(0, last);
    return nearest;
}

int SplineSampler::NearestSampleAround(Vec3 point, int centre) const {
    int nearest = centre;
    float least = infinity;
    // One stride to either side covers the samples that the coarse scan skipped. This may step a
    // little outside the window asked for, and `sample` may run past the ends, hence the wrapping
    // of the result.
    for (int sample = centre - coarseStride; sample <= centre + coarseStride; ++sample) {
        if (const float distance = SquaredDistanceTo(point, sample); distance < least) {
            least = distance;
            nearest = sample;
        }
    }
    return Wrapped(nearest);
}

float SplineSampler::SquaredDistanceTo(Vec3 point, int sample) const {
    const int wrapped = Wrapped(sample);
    return loops || wrapped == sample ? SquaredDistance(point, uniformSamples[wrapped].GetPosition()) : infinity;
}

int SplineSampler::Wrapped(int sample) const {
    const int count = SampleCount();
    if (sample >= 0 && sample < count)
        return sample;
    // The remainder of a negative number is not positive in C++, so `count` is added: -3 of 10
    // becomes 7. There must be samples, which the callers check first.
    return loops ? (sample % count + count) % count : Clamp(sample, 0, count - 1);
}
