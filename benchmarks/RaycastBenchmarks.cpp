/*
 * Times two track queries, a short ray at a wheel's place and a projection onto the centre line.
 * AlongTheCity loads the track once, then hands a visitor one sample an iteration and keeps its
 * result from being optimised away.
 */
#include "app/Game.h"
#include "engine/assets/Assets.h"
#include "kart/track/Raycast.h"
#include "kart/track/SplineSampler.h"
#include "race/core/SceneReferences.h"
#include "support/EngineTest.h"

#include <benchmark/benchmark.h>

namespace {

/// Calls `visit(lap, sample)` for one sample of the city's centre line after the other.
template<class Visit>
void AlongTheCity(benchmark::State& state, Visit visit) {
    const TestEngine engine;
    Game::Begin();
    const Ref<SceneObject> track = SceneObject::Create(Assets::Load<SceneObject>("Tracks/City_Speedway/Layout"));
    const SplineSampler& lap = *track->InChildren<SceneReferences>()->defaultSplineSampler;
    std::size_t step = 0;
    // The remainder leads from the last sample back to the first, however many iterations run.
    for (auto _ : state)
        benchmark::DoNotOptimize(visit(lap, lap.Samples()[step++ % lap.Samples().size()]));
}

void WheelProbe(benchmark::State& state) {
    OptimizedRaycast::RaycastHit hit;
    AlongTheCity(state, [&](const SplineSampler&, const MySplineResult& sample) {
        const Vec3 wheel = sample.GetPosition() + sample.GetRight() * 3;
        return OptimizedRaycast::Raycast::DoRaycast(wheel + Vec3::up, wheel + Vec3::down, hit);
    });
}
BENCHMARK(WheelProbe);

void ProjectionOnTheLap(benchmark::State& state) {
    AlongTheCity(state, [](const SplineSampler& lap, const MySplineResult& sample) {
        // The search reaches 20 units to each side. On a lap of 1000 that is 0.02, so at 0.01 it
        // runs from 0.99 to 0.03, across the start line.
        const float percent = sample.GetPercent(), window = 20 / lap.SplineLength();
        return lap.Project(sample.GetPosition() + sample.GetRight() * 3, Repeat(percent - window, 1),
                           Repeat(percent + window, 1));
    });
}
BENCHMARK(ProjectionOnTheLap);

} // namespace
