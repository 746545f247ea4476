#include "developer/BackendTestsController.h"
#include "developer/GamePerformanceDebug.h"
#include "developer/LogReceiverCore.h"
#include "developer/StatCounter.h"
#include "engine/time/Time.h"
#include "presentation/karts/TireVisualController.h"
#include "race/ai/Autopilot.h"
#include "support/GameTest.h"
#include "support/MenuTest.h"
#include "support/TestRace.h"

#include <thread>

namespace {

class Console : public GameTest {};

TEST_F(Console, LosesNoLineOfAnyThread) {
    constexpr int threads = 4, lines = 5000;
    const Ref<LogReceiverCore> receiver = SceneObject::CreateEmpty("Console")->Add<LogReceiverCore>();
    Frames(1);
    int deliveries = 0;
    LogReceiverCore::OnLogsReceived.Add(this, [&] { ++deliveries; });
    {
        std::vector<std::jthread> writers;
        for (int writer = 0; writer < threads; ++writer)
            writers.emplace_back([=] {
                for (int line = 0; line < lines; ++line)
                    Log::Info(fmt::format("writer {} {}", writer, line));
            });
    }
    Frames(1);
    std::array<int, threads> next{};
    for (const LogEntry& entry : receiver->GetLogs())
        if (entry.message.starts_with("writer ")) {
            const int writer = entry.message[7] - '0';
            EXPECT_EQ(entry.message, fmt::format("writer {} {}", writer, next.at(writer)++));
        }
    EXPECT_THAT(next, testing::Each(lines));
    EXPECT_EQ(deliveries, 1);
}

TEST_F(Console, CountsOnlyWhatIsYoungerThanItsWindow) {
    StatCounter counter(3);
    EXPECT_EQ(counter.Average(), 0);
    for (const double value : {90.0, 10.0})
        counter.AddValue(value);
    Time::SetUtcNow(Time::UtcNow().AddSeconds(2));
    counter.AddValue(20);
    EXPECT_EQ(counter.Average(), 40);
    Time::SetUtcNow(Time::UtcNow().AddSeconds(2));
    EXPECT_EQ(counter.Max(), 20);
    EXPECT_NEAR(counter.CountPerSecond(), 1 / 3.0, 1e-6);
    EXPECT_EQ(counter.TotalCount, 3);
}

class RaceSwitches : public GameTest {};

TEST_F(RaceSwitches, StopWhatTheyNameWhileTheKartsDriveOn) {
    const Autopilot driver;
    TestRace::Load();
    TestRace::Start();
    Frames(50);
    const Ref<LapCheck> kart = TestRace::OwnKart();
    const Ref<Transform> tyre = kart->InChildren<TireVisualController>()->tireModel;
    const auto press = [](std::string_view name) {
        std::ranges::find(GamePerformanceDebug::Switches(), name, &GamePerformanceDebug::Switch::name)->press();
    };
    press("karts but for driving");
    const Quat turned = tyre->LocalRotation();
    const float driven = kart->GetRaceProgress();
    Frames(50);
    EXPECT_EQ(tyre->LocalRotation(), turned);
    EXPECT_GT(kart->GetRaceProgress(), driven);
    for (const GamePerformanceDebug::Switch& each : GamePerformanceDebug::Switches())
        each.press();
    Frames(50);
}

class BackendTestPanel : public MenuTest {
protected:
    void EnterMenuOf(bool developersServer) {
        StopServer();
        serverHelpsDevelopers = developersServer;
        StartServer();
        EnterMenu([](Account& player) { GiveChest(player, "raceChestLarge", ChestState::OPENING, 9999); });
        panel = SceneObject::CreateEmpty("Panel")->Add<BackendTestsController>();
    }

    void Press(int action) {
        panel->Press(BackendTestsController::Actions()[action]);
        ASSERT_TRUE(RunUntilReally([this] { return !panel->IsRequesting(); }));
        Frames(2);
    }

    Ref<BackendTestsController> panel;
};

TEST_F(BackendTestPanel, DoesWhatItsButtonsSay) {
    enum Actions { LogInAgain, Give, GiveAndOpen, Win, WinAndOpen, WinAndOpenFive };
    EnterMenuOf(true);
    const auto chests = [this] { return std::ssize(StoredPlayer().Chests); };
    const auto coins = [this] { return StoredPlayer().GetBalance("coins"); };
    int before = coins();
    Press(GiveAndOpen);
    EXPECT_GT(coins(), before);
    EXPECT_EQ(chests(), 1);
    Press(Give);
    EXPECT_EQ(chests(), 2);
    for (const int action : {WinAndOpen, WinAndOpenFive}) {
        const int trophies = User::Me()->SkillRating;
        before = coins();
        Press(action);
        EXPECT_THAT(panel->Status(), testing::StartsWith("Ok!"));
        EXPECT_GT(coins(), before);
        EXPECT_GT(User::Me()->SkillRating, trophies);
        EXPECT_EQ(chests(), 2);
    }
    Press(LogInAgain);
    EXPECT_THAT(panel->Status(), testing::StartsWith("Ok!"));
}

TEST_F(BackendTestPanel, ChangesNothingOnAPlayersServer) {
    EnterMenuOf(false);
    const Account before = StoredPlayer();
    Press(1);
    EXPECT_THAT(panel->Status(), testing::StartsWith("Error: "));
    EXPECT_EQ(StoredPlayer().Chests.size(), before.Chests.size());
    EXPECT_EQ(Open("GARAGE"), "GARAGE");
    TakeErrors();
}

} // namespace
