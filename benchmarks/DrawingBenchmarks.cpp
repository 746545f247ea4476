/*
 * Times drawn frames of one scene and of races on four tracks. Both benchmarks set up the drawing
 * engine, the game and their content before MeasureFrames begins the timed loop, which runs one
 * frame an iteration and sums that frame's draw calls and triangles.
 */
#include "app/Game.h"
#include "engine/render/Render.h"
#include "race/ai/Autopilot.h"
#include "support/EngineTest.h"
#include "support/TestRace.h"

#include <benchmark/benchmark.h>

namespace {

void MeasureFrames(benchmark::State& state) {
    double calls = 0, triangles = 0;
    for (auto _ : state) {
        TestEngine::Frames();
        calls += Render::LastCounts().calls;
        triangles += Render::LastCounts().triangles;
    }
    // The flag divides a sum by the iterations: 1000 frames of 200 calls each show as 200.
    state.counters["calls"] = {calls, benchmark::Counter::kAvgIterations};
    state.counters["triangles"] = {triangles, benchmark::Counter::kAvgIterations};
}

/// To keep: under 16 ms in software on 8 cores.
void DrawnCorner(benchmark::State& state) {
    const TestEngine engine(TestEngine::Drawn(640, 360));
    Game::Begin();
    engine.OpenScene("corner");
    MeasureFrames(state);
}

/// The first twenty seconds of a race of eight. To keep: under 16 ms in software on 8 cores.
void DrawnRace(benchmark::State& state, const char* track) {
    const TestEngine engine(TestEngine::Drawn(1280, 720));
    Game::Begin();
    const Autopilot autopilot;
    TestRace::Load({.trackID = track, .laps = 3, .bots = 7});
    TestRace::Start();
    MeasureFrames(state);
}

// A fixed count makes each run cover the same stretch of race, at 0.02 s a frame. Real time also
// counts waiting for other threads.
void ForTwentySeconds(benchmark::internal::Benchmark* race) {
    race->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1000);
}

} // namespace

BENCHMARK(DrawnCorner)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(DrawnRace, City_Speedway, "City_Speedway")->Apply(ForTwentySeconds);
BENCHMARK_CAPTURE(DrawnRace, Sunset_Canyon, "Sunset_Canyon")->Apply(ForTwentySeconds);
BENCHMARK_CAPTURE(DrawnRace, Aurora_Peak, "Aurora_Peak")->Apply(ForTwentySeconds);
BENCHMARK_CAPTURE(DrawnRace, Moon_Base, "Moon_Base")->Apply(ForTwentySeconds);
