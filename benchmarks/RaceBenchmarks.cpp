/*
 * Times whole races without drawing and reports how many kart steps are simulated a second.
 * Loading and starting happen while the clock is paused; TestRace::Finish then runs the race to
 * its end.
 */
#include "app/Game.h"
#include "engine/time/Time.h"
#include "race/ai/Autopilot.h"
#include "support/EngineTest.h"
#include "support/TestRace.h"

#include <benchmark/benchmark.h>

namespace {

/// From the start signal to the finish, with all that a frame does but the drawing. It should reach 170,000 a second.
void WholeRaceOfEightKarts(benchmark::State& state, const char* track) {
    constexpr int karts = 8;
    const TestEngine engine;
    Game::Begin();
    const Autopilot autopilot;
    double steps = 0;
    for (auto _ : state) {
        state.PauseTiming();
        TestRace::Load({.trackID = track, .laps = 3, .bots = karts - 1});
        TestRace::Start();
        state.ResumeTiming();
        const double start = Time::Now();
        TestRace::Finish();
        // Game time divided by the fixed step gives the steps: 100 s at 0.02 s would be 5,000, or
        // 40,000 for eight karts. The rate counter divides their sum by the measured time.
        steps += (Time::Now() - start) / Time::FixedStep();
    }
    state.counters["kartSteps"] = benchmark::Counter(steps * karts, benchmark::Counter::kIsRate);
}
BENCHMARK_CAPTURE(WholeRaceOfEightKarts, City_Speedway, "City_Speedway")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(WholeRaceOfEightKarts, Sunset_Canyon, "Sunset_Canyon")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(WholeRaceOfEightKarts, Aurora_Peak, "Aurora_Peak")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(WholeRaceOfEightKarts, Moon_Base, "Moon_Base")->Unit(benchmark::kMillisecond);

} // namespace
