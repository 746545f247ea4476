/*
 * Times one engine frame over 10,000 components whose OnFrame does no more than raise a number, so
 * the engine's own cost per component shows.
 */
#include "support/EngineTest.h"

#include <benchmark/benchmark.h>

namespace {

struct Counter : Component {
    void OnFrame() override { ++frames; }

    int frames = 0;
};

/// To keep: under 0.3 ms.
void FrameOfTenThousandComponents(benchmark::State& state) {
    const TestEngine engine;
    for (int i = 0; i < 10'000; ++i)
        engine.Make<Counter>();
    for (auto _ : state)
        engine.Frames();
}

} // namespace

BENCHMARK(FrameOfTenThousandComponents)->Unit(benchmark::kMillisecond);
