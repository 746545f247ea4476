/*
 * Damages one content file, then starts the game and a race, and checks that the fault is reported
 * and stays local. The file must be written before Game::Begin, which is why the fixture doesn't
 * start the game itself. The particle test stands apart: it needs no game and sets its odd values
 * directly.
 */
#include "backend/data/Shared.h"
#include "engine/assets/Content.h"
#include "engine/render/Particles.h"
#include "race/core/GameManager.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

namespace {

using testing::Contains, testing::HasSubstr;

/// The game begins only once a test has broken a file.
class BrokenContent : public EngineTest {};

TEST_F(BrokenContent, AWrongFieldInTheGameDataCostsOnlyItself) {
    // Starts from the real data, so a single field is wrong; exactly one error may follow.
    Json data = Content::ReadJson("Backend/DefaultShared.json");
    data.Find("Settings")->Set("FinishTimeLimit", "soon");
    WriteContent("Backend/DefaultShared.json", data.Text());
    Game::Begin();
    TestRace::Load();
    TestRace::Start();
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("DefaultShared.json: Settings.FinishTimeLimit")));
}

TEST_F(BrokenContent, AKartThatCannotBeLoadedLeavesNothingHalfMade) {
    WriteContent("Karts/Hotrod.json", "{");
    Game::Begin();
    TestRace::Load(TestRace::Short(7));
    TestRace::Start();
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Karts/Hotrod")));
    // Equal counts mean that no lap check was left behind without a car.
    EXPECT_EQ(Scenes::FindAll<LapCheck>().size(), GameManager::Instance()->MultiplayerCars().size());
}

TEST_F(BrokenContent, AKartWithABrokenPieceLeavesNothingHalfMade) {
    WriteContent("Karts/Pieces/Tyre.json", R"({"name": "Tyre"})");
    Game::Begin();
    TestRace::Load();
    Frames(5);
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Could not spawn")));
    EXPECT_THAT(Scenes::FindAll<LapCheck>(), testing::IsEmpty());
}

TEST_F(BrokenContent, AnAbsurdLimitOfParticlesReservesNothingAbsurd) {
    // A limit below zero and one far too large to reserve in advance.
    for (const int limit : {-1, 2'000'000'000}) {
        const Ref<Particles> particles = Make<Particles>();
        particles->limit = limit;
        EXPECT_NO_THROW(particles->Emit(10));
    }
}

} // namespace
