#include "backend/data/Shared.h"
#include "engine/assets/Content.h"
#include "engine/documents/Delta.h"
#include "support/EngineTest.h"

#include <benchmark/benchmark.h>

namespace {

/// Part of every start, and of the frame in which the backend's game data arrives.
void LoadGameData(benchmark::State& state) {
    const TestEngine engine;
    for (auto _ : state)
        Shared::Load();
}

/// What a member of a room does for each change of its data.
void DiffAndPatchAPlayerRecord(benchmark::State& state) {
    const TestEngine engine;
    const Json before = Content::ReadJson("Backend/DefaultUser.json");
    Json after = before;
    after.Find("Cars")->Items()[3].Set("Level", 2);
    for (auto _ : state)
        benchmark::DoNotOptimize(Patch(before, Diff(before, after)));
}

} // namespace

BENCHMARK(LoadGameData)->Unit(benchmark::kMillisecond);
BENCHMARK(DiffAndPatchAPlayerRecord)->Unit(benchmark::kMicrosecond);
