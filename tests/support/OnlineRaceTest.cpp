/*
 * Runs online races in which the server and one or two game processes advance in lockstep.
 * GoOnline logs in and prepares each device, EnterLeagueRace takes them to the grid, and Step
 * moves all of them on frame by frame. Work given to both devices also runs in the other process,
 * where it meets that process's own singletons.
 */
#include "support/OnlineRaceTest.h"

#include "matchmaking/MatchmakingHelper.h"
#include "net/servers/ServerHelper.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "support/SteppedConnection.h"
#include "weapons/pickups/ItemBoxController.h"

namespace {

constexpr double frameSeconds = 0.02;

// Each process makes its own in prepareDevice. TearDown resets only this one, as the other ends
// with its process.
std::optional<Autopilot> autopilot;

const auto prepareDevice = [](const Json& delay) {
    SteppedConnection::Install(delay.AsDouble());
    // Login depends on other threads, so this waits in real time.
    if (!RunUntilReally([] { return Backend::HasLoggedIn() && ServerHelper::Instance()->BestServer(); }))
        throw std::runtime_error("no login");
    autopilot.emplace();
    Scenes::Load(std::string(LevelManager::MainMenuScene));
};

} // namespace

OnlineRaceTest::OnlineRaceTest(ProgramOptions options) : PlayerTest(std::move(options)) {
    ChangeGameData([](Json& data) {
        // With a single level in the data, a league race can't end up on another track.
        data.Set("Levels", Json::ParseOrThrow(R"([{"LevelName": "Test_Loop", "MinRank": 0}])"));
        data.Find("Settings")->Find("Race")->Set("IntroTime", 1);
    });
}

void OnlineRaceTest::TearDown() {
    // The errors must be fetched before the process is killed.
    if (other.IsPlaying())
        EXPECT_THAT(other.TakeErrors(), testing::IsEmpty()) << "on the second player's device";
    PlayerTest::TearDown();
    other.Kill();
    autopilot.reset();
}

void OnlineRaceTest::GoOnline(Players players, double delay) {
    LogIn();
    prepareDevice(delay);
    if (players == Players::Two) {
        other.Begin(ScratchFolder(), port);
        other.Run(prepareDevice, delay);
    }
    AwaitOnEachDevice([] { return LevelManager::Instance()->IsMainMenu(); });
}

void OnlineRaceTest::EnterLeagueRace() {
    OnEachDevice([] {
        MatchmakingHelper::Instance()->SetQueue(std::string(MatchmakingHelper::rankedQueue));
        MatchmakingHelper::Instance()->Connect();
    });
    AwaitOnEachDevice([] { return GameManager::Instance() && !GameManager::Instance()->MultiplayerCars().empty(); });
    // Each process has its own RaceController, so both must be told.
    OnEachDevice([] { RaceController::Instance()->LapCount = 1; });
}

void OnlineRaceTest::EnterPeacefulRace() {
    EnterLeagueRace();
    OnEachDevice([] {
        for (const Ref<ItemBoxController>& box : Scenes::FindAll<ItemBoxController>())
            box->object->SetActive(false);
    });
}

void OnlineRaceTest::Step(int frames) {
    for (int frame = 0; frame < frames; ++frame) {
        // All move by one frame before anyone gets a second, so the clocks never drift further
        // apart than that.
        if (server)
            server->Advance(frameSeconds);
        OnEachDevice([] { Program::RunFrame(); });
    }
}

void OnlineRaceTest::Await(const Function<bool()>& condition, double seconds) {
    // The condition is checked before the first step, so one that already holds costs no frame.
    for (const double end = Time::RealNow() + seconds; !condition(); Step())
        if (Time::RealNow() > end)
            throw std::runtime_error(fmt::format("waited {} s in vain", seconds));
}
