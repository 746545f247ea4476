#include "app/Game.h"
#include "support/CrowdedRing.h"
#include "support/EngineTest.h"

#include <benchmark/benchmark.h>

namespace {

/// Whole frames of eight karts with wheels, drifts, bumps and walls. An item is one step of one kart.
void KartSteps(benchmark::State& state) {
    const TestEngine engine;
    Game::Begin();
    CrowdedRing ring;
    TestEngine::Frames();
    for (auto _ : state) {
        ring.Steer();
        TestEngine::Frames();
    }
    state.SetItemsProcessed(state.iterations() * CrowdedRing::kartCount);
}
BENCHMARK(KartSteps)->Iterations(20'000);

} // namespace
