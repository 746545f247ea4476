#include "app/Game.h"
#include "presentation/characters/CharacterBuilder.h"
#include "support/EngineTest.h"

#include <benchmark/benchmark.h>

namespace {

/// What a race's loading spends on drivers, with their distant copies and the reading of their textures. To keep: under
/// 0.3 s in software.
void BakingEightDrivers(benchmark::State& state) {
    const TestEngine engine(TestEngine::Drawn(640, 360));
    Game::Begin();
    CharacterBuilder& builder = *CharacterBuilder::Instance();
    for (auto _ : state) {
        for (int kart = 0; kart < 8; ++kart) {
            const Ref<CharacterDef> look = builder.GetRandomLeagueCharacter();
            for (const BakeOptions& options :
                 {BakeOptions{.lowerQuality = kart > 0}, BakeOptions{.createStatic = true}})
                builder.GetHardInstance(builder.GetSoftInstance(look, {}, true), options)->DestroyNow();
        }
        builder.UnloadCharacterTextures();
    }
}
BENCHMARK(BakingEightDrivers)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
