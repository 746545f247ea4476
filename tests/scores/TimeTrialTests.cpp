#include "backend/client/ScoreQueue.h"
#include "engine/assets/Assets.h"
#include "engine/interface/text/Text.h"
#include "net/transport/NetUtils.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/ghosts/GhostPlayer.h"
#include "race/menus/TimeTrialStanding.h"
#include "race/ui/UIController.h"
#include "social/leaderboards/HighscoreItem.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/OnlineRaceTest.h"
#include "ui/menu/MenuStateController.h"

namespace {

using Standing = GameTest;

TEST_F(Standing, PlacesThePlayerAmongTheGhostsAndGivesAMedalForEachOneBeaten) {
    for (const auto [name, seconds] : {std::pair{"A", 60.125}, {"B", 65}, {"C", 70}, {"H", 55}})
        WriteContent(fmt::format("{}.txt", name), fmt::format(R"({{"Metadata": {{"Time": {}}}}})", seconds));
    WriteContent("Ghosts.json",
                 R"({"type": "TimeTrialTrackDef", "HiddenBotEntry": {"BotName": "H", "GhostData": "H.txt"},
        "RegularBotEntries": [{"BotName": "C", "GhostData": "C.txt"}, {"BotName": "A", "GhostData": "A.txt"},
                              {"BotName": "B", "GhostData": "B.txt"}]})");
    WriteContent("Track.json", R"({"type": "TrackDef", "trackID": "T", "timeTrialDef": "Ghosts"})");
    User::Me()->Username = "me";

    // Each row as place, name, and a ghost's medal; then the medals won.
    const std::pair<float, const char*> cases[] = {{-1, "1A1 2B2 3C3 4me | "},    {65, "1A1 2B2 3me 4C3 | 3"},
                                                   {64, "1A1 2me 3B2 4C3 | 23"},  {60.122f, "1A1 2me 3B2 4C3 | 23"},
                                                   {55, "1me 2A1 3B2 4C3 | 123"}, {54, "1me 2H0 3A1 4B2 5C3 | 0123"}};
    for (const auto& [best, expected] : cases) {
        User::Me()->Highscores = {{.Leaderboard = best > 0 ? "T" : "Another", .Score = best}};
        const TimeTrialStanding standing(*Assets::Load<TrackDef>("Track"));
        std::string shown;
        for (int row = 0; row < std::ssize(standing.entries); ++row)
            shown += fmt::format("{}{}{} ", standing.entries[row]->Position, standing.entries[row]->User->Username,
                                 row == standing.ownIndex ? "" : std::to_string(standing.MedalOfEntry(row)));
        shown += "| ";
        for (int medal = 0; medal < 4; ++medal)
            shown += standing.HasMedal(medal) ? std::to_string(medal) : "";
        EXPECT_EQ(shown, expected);
    }
}

bool IsAt(std::string_view screen) {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    return menu && !menu->IsChanging() && !LevelManager::Instance()->IsLoading() && menu->CurrentMenuState() == screen;
}

void PressButton(std::string_view name) {
    Finger().Tap(Scenes::Find(name));
}

bool IsRacing() {
    return RaceController::Instance() && RaceController::Instance()->HasStarted();
}

class TimeTrial : public OnlineRaceTest {
protected:
    void Enter(Players players) {
        ChangeGameData([](Json& data) { data.Find("Rank")->Set("TimeTrial", 0); });
        GoOnline(players);
        AwaitOnEachDevice([] { return IsAt("MULTIPLAYER"); });
        OnEachDevice([] { LevelManager::Instance()->SelectLevel("Test_Loop"); });
        PressButton("TimeTrial");
        Await([] { return IsAt("TIME_TRIAL"); });
    }

    /// One lap, and back to the menu. Gives the time.
    float Drive() {
        PressButton("Start");
        Await(IsRacing);
        RaceController::Instance()->LapCount = 1;
        Await([] { return Display::Shows("Results"); }, 120);
        Step(50);
        Display::Press(Key::Enter);
        Await([] { return LevelManager::Instance()->IsResults() && Scenes::Find("Continue"); });
        Step(100);
        PressButton("Continue");
        Await([] { return IsAt("TIME_TRIAL"); });
        return HighscoreItem::OwnBest("Test_Loop")->Score;
    }

    template<class Condition>
    void AwaitOther(Condition holds, double seconds = 30) {
        Await([&] { return other.Run(holds).AsBool(); }, seconds);
    }

    void PickTheFirstTimeOnTheOtherDevice() {
        AwaitOther([] { return IsAt("TIME_TRIAL") && bool(Scenes::Find("Container0")); });
        other.Run([] { PressButton("Container0"); });
        Step(25);
    }
};

TEST_F(TimeTrial, IsListedForAnotherPlayerWhoWatchesItAndRacesIt) {
    Enter(Players::Two);
    const float time = Drive();
    EXPECT_TRUE(Display::Shows(NetUtils::HumanTime(time)));

    other.Run([] { PressButton("TimeTrial"); });
    PickTheFirstTimeOnTheOtherDevice();
    other.Run([] { PressButton("Watch"); });
    AwaitOther([] { return IsRacing() && GameManager::gameType == GameType::GHOST; });
    AwaitOther([] { return IsAt("TIME_TRIAL"); }, time + 10);

    PickTheFirstTimeOnTheOtherDevice();
    other.Run([] { Finger().Tap(Scenes::Find("Answers")->Find("Race")); });
    AwaitOther([] { return IsRacing() && GameManager::gameType == GameType::TIME_TRIAL; });
    EXPECT_EQ(other.Run([] { return Scenes::FindFirst<GhostPlayer>()->GetGhostData().totalTime; }).As<float>(), time);
}

TEST_F(TimeTrial, TakesTheFirstTrackForARandomOneAndOffersItsGhosts) {
    Enter(Players::One);
    Display::Press(Key::Escape);
    Await([] { return IsAt("MULTIPLAYER"); });
    LevelManager::Instance()->SelectRandomLevel();
    PressButton("TimeTrial");
    Await([] { return IsAt("TIME_TRIAL"); });
    EXPECT_TRUE(Display::Shows("City Speedway"));

    PressButton("Third");
    Step(25);
    Display::Press(Key::Enter);
    Await(IsRacing);
    EXPECT_TRUE(Scenes::FindFirst<GhostPlayer>());

    UIController::OnRestartButton.Raise();
    Await([] { return !IsRacing(); });
    Await(IsRacing);
    EXPECT_TRUE(Scenes::FindFirst<GhostPlayer>()) << "in the second try";
}

TEST_F(TimeTrial, CountsAtOnceWithTheServerAwayAndArrivesAfterTheNextLogin) {
    Enter(Players::One);
    StopServer();
    const float time = Drive();
    EXPECT_GT(time, 1);
    Await([] { return Display::Shows("Connection failed"); });
    TakeErrors();

    StartServer();
    ChangeGameData([](Json& data) { data.Set("Levels", Json::ParseOrThrow(R"([{"LevelName": "Test_Loop"}])")); });
    Backend::Instance()->Login();
    ASSERT_TRUE(RunUntilReally([] { return !ScoreQueue::First(); }));
    EXPECT_THAT(StoredPlayer().Highscores, testing::ElementsAre(testing::Field(&BackendHighscore::Score, time)));
    TakeErrors();
}

TEST_F(TimeTrial, ShowsATimeThatArrivesOnlyNow) {
    Enter(Players::One);
    const auto shownIn = [](const char* row) { return Scenes::Find(row)->Find("Value")->Get<Text>()->GetText(); };
    EXPECT_EQ(shownIn("First"), "--:--:--");
    ChangePlayer([](Account& player) { player.Highscores = {{.Leaderboard = "Test_Loop", .Score = 61.5f}}; });
    Refresh();
    for (const char* row : {"First", "OwnBest"})
        EXPECT_EQ(shownIn(row), NetUtils::HumanTime(61.5f)) << row;
}

} // namespace
