#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartResetController.h"
#include "net/game/GameHelper.h"
#include "race/ai/Autopilot.h"
#include "race/ai/KartAIController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/menus/SinglePlayerMenuController.h"
#include "support/Allocations.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "weapons/core/BaseSpawnable.h"
#include "weapons/core/WeaponController.h"
#include "weapons/core/WeaponManager.h"

#include <algorithm>
#include <filesystem>
#include <set>

namespace {

constexpr int laps = 3;

/// What one driver did in a race.
struct Drive {
    Ref<LapCheck> kart;
    bool drifted = false, tookShortcut = false, dodged = false;

    void Observe() {
        drifted |= kart->Get<DriftController>()->IsDrifting();
        tookShortcut |= kart->OnShortcut() && kart->Get<KartAIController>()->OnShortcut();
        dodged |= kart->Get<KartAIController>()->IsDodging();
    }
    bool IsOver() const { return kart->GetCompletedLaps() >= laps; }
};

struct Race {
    std::vector<Drive> drives;
    /// Everybody who led after the scramble of the start.
    std::set<std::uint32_t> leaders;
};

/// The race ends with the player's finish, but the others drive on: this follows them to their own.
Race RaceInTheCity(int seed) {
    Random::rules = Random(seed);
    TestRace::Load({.trackID = "City_Speedway", .laps = laps, .bots = 5});
    TestRace::Start();
    Race race;
    for (const Ref<LapCheck>& kart : TestRace::Karts())
        race.drives.push_back({kart});
    const auto observe = [&] {
        std::ranges::for_each(race.drives, &Drive::Observe);
        if (LapCheck::firstProgress > 0.25f && LapCheck::firstProgress < laps)
            race.leaders.insert(GameManager::sortedKarts.front()->GetPlayer()->ID);
        return std::ranges::all_of(race.drives, &Drive::IsOver);
    };
    TestEngine::RunUntil(observe, 240);
    return race;
}

/// Twenty races in batches, which run side by side.
class SeededRaces : public GameTest, public testing::WithParamInterface<int> {};

TEST_P(SeededRaces, AreFoughtOutAndFinishedByEverybody) {
    constexpr int racesInBatch = 5;
    const Autopilot autopilot;
    int changesOfLead = 0, shortcuts = 0, dodges = 0, coins = 0;
    for (int seed = GetParam() * racesInBatch; seed < (GetParam() + 1) * racesInBatch; ++seed) {
        const Race race = RaceInTheCity(seed);
        changesOfLead += race.leaders.size() > 1;
        for (const Drive& drive : race.drives) {
            SCOPED_TRACE(fmt::format("seed {}, {}", seed, drive.kart->object->name));
            EXPECT_TRUE(drive.IsOver());
            EXPECT_TRUE(drive.drifted);
            EXPECT_LE(drive.kart->Get<KartResetController>()->ResetCount(), 2);
            if (drive.kart->IsMe())
                continue;
            shortcuts += drive.tookShortcut;
            dodges += drive.dodged;
            coins += drive.kart->Get<KartBatteryController>()->GetCollectedCoinAmount();
        }
    }
    EXPECT_GT(changesOfLead, racesInBatch / 2);
    EXPECT_GT(shortcuts, 1);
    EXPECT_GT(dodges, 1);
    EXPECT_GE(coins, racesInBatch);
}

INSTANTIATE_TEST_SUITE_P(Batch, SeededRaces, testing::Range(0, 4));

class WholeRaces : public GameTest {};

TEST_F(WholeRaces, LeaveNothingBehind) {
    const Autopilot autopilot;
    std::vector<int> liveObjects;
    for (int race = 0; race < 10; ++race) {
        TestRace::Load();
        TestRace::Start();
        TestRace::Finish();
        TestRace::ShowResults();
        Frames(100);
        LevelManager::Instance()->LoadMenu();
        ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
        Frames(20);
        liveObjects.push_back(Scenes::LiveObjectCount());
    }
    EXPECT_EQ(liveObjects.back(), liveObjects[1]);
}

TEST_F(WholeRaces, InAModeWithAllWeaponsSeeEachUsedAndCanBeLeftAtAnyMoment) {
    const WeaponManager& weapons = *WeaponManager::Instance();
    SinglePlayerMenuController::settings = {.itemDrops = weapons.weaponsModes.back().itemList};
    std::set<std::string> used;
    WeaponController::OnWeaponUsed.Add(this, [&](const std::string& weapon, bool) { used.insert(weapon); });
    const Autopilot autopilot;
    for (int race = 0; race < 8 && (race < 3 || used.size() < weapons.weapons.size()); ++race) {
        TestRace::Load({.trackID = "City_Speedway", .laps = laps, .bots = 7});
        EXPECT_THAT(Scenes::FindAll<BaseSpawnable>(), testing::IsEmpty());
        TestRace::Start();
        Frames(2000);
        ASSERT_TRUE(RunUntil([] { return Scenes::FindAll<BaseSpawnable>().size() > 2; }, 50));
    }
    EXPECT_EQ(used.size(), weapons.weapons.size());
}

TEST_F(WholeRaces, AllocateOnlyWhenSomethingHappens) {
    const Autopilot autopilot;
    TestRace::Load({.trackID = "City_Speedway", .laps = laps, .bots = 7});
    TestRace::Start();
    Frames(2000);
    constexpr int frames = 1500;
    int allocating = 0;
    for (int frame = 0; frame < frames; ++frame)
        allocating += AllocationsDuring([] { Frames(); }) > 0;
    // A coin is taken, a skid mark begins or a checkpoint is passed in about one frame of five.
    EXPECT_LT(allocating, frames / 3);
}

/// The program itself, each time in a fresh process.
class RaceFromTheCommandLine : public EngineTest {
protected:
    Json Report(std::string_view presentation, int seed) {
        const std::string report = ScratchFolder() + "/report.json";
        const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "vantor";
        const std::string command = fmt::format(
            "'{}' {} --race SINGLE_PLAYER --track Test_Loop --laps 1 --bots 3 --drive computer --seed {} --step 0.1 "
            "--data '{}/data{}' --report '{}'",
            program.string(), presentation, seed, ScratchFolder(), ++runs, report);
        EXPECT_EQ(std::system(command.c_str()), 0);
        return Json::ParseOrThrow(AsText(Files::Read(report).value()));
    }

    int runs = 0;
};

TEST_F(RaceFromTheCommandLine, IsTheSameForTheSameSeedDrawnOrUnseen) {
    const Json unseen = Report("--unseen", 7);
    EXPECT_EQ(unseen["errors"].Text(), "[]");
    EXPECT_EQ(unseen["results"].Size(), 4u);
    EXPECT_THAT(unseen["weapons"].Text(), testing::ContainsRegex("\"used\":[1-9]"));
    std::vector<std::string> states;
    for (const Json& state : unseen["states"].Items())
        states.push_back(state["state"].AsText());
    EXPECT_THAT(states,
                testing::ElementsAre("WAITING_FOR_PLAYERS", "STARTING", "RACE", "WAITING_FOR_RESULTS", "FINISHED"));

    EXPECT_EQ(Report("--unseen", 7)["results"].Text(), unseen["results"].Text());
    EXPECT_EQ(Report("--offscreen 64x36", 7)["results"].Text(), unseen["results"].Text());
    EXPECT_NE(Report("--unseen", 8)["results"].Text(), unseen["results"].Text());
}

} // namespace
