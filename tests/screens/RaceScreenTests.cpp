#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/scene/Scenes.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "progression/career/CareerDefs.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/results/ResultItemHelper.h"
#include "race/results/ResultsController.h"
#include "race/ui/OnlineRaceDisplay.h"
#include "race/ui/UIController.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/ScreenLook.h"
#include "support/TestRace.h"
#include "ui/popups/PopupManager.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"

namespace {

/// The race's display and its results, with as much in them as they ever hold. The parameter is the language.
class RaceScreens : public GameTest, public testing::WithParamInterface<std::string> {
protected:
    RaceScreens() : GameTest(ScreenLook::Options()) {
        Texts::SetLanguage(GetParam());
        ScreenLook::Shrink();
    }

    static void Look(const SceneObject& root, const std::string& view) {
        ScreenLook::Check(root, view);
        ScreenLook::Shrink();
    }

    static void LookAtDisplay(const std::string& view) { Look(*UIController::Instance()->object, "Race" + view); }

    static void LoadFullGrid() {
        TestRace::Load(TestRace::Short(RaceRequest::mostBots));
        const char* names[] = {"The longest name on the grid", "Быстрый Ёжик", "闪电小熊猫", "Zoë Ünal"};
        std::size_t next = 0;
        for (const std::shared_ptr<Player>& driver : Drivers())
            driver->User->Username = names[next++ % std::size(names)];
    }

    static std::vector<std::shared_ptr<Player>> Drivers() { return GameHelper::Instance()->GetCurrentRoomPlayers(); }

    static void MakeRanked() {
        GameHelper& game = *GameHelper::Instance();
        game.netClient.Room = game.GetRoom();
        game.netClient.Me = game.GetPlayer();
        GameManager::SetGameType(GameType::MULTIPLAYER);
        game.GetRoom()->RoomData.Set("queue", "Ranked");
        Shared::sharedData().ZestPassData.ZestPassEnabled = true;
        Shared::sharedData().ZestPassData.TokensPerPlacement = {12, 9, 6};
    }

    /// The last two have not finished, and lost their connection.
    static void PublishResults() {
        const double times[] = {121.5, 122.25, 124, 128.75, 133.5, 140, 0, -1};
        Json results = Json::List();
        int place = 0;
        for (const std::shared_ptr<Player>& driver : Drivers()) {
            driver->ClientData.Set("LapTimes", Json::List({41.5, 40.25, 39.75}));
            results.Append(
                Json::ParseOrThrow(fmt::format(R"({{"ClientID": {}, "TotalTime": {}, "DeltaSkillRating": {}}})",
                                               driver->ID, times[place], 24 - 7 * place)));
            ++place;
        }
        GameHelper::Instance()->GetRoom()->RoomData.Set("Results", results);
        ResultsController::SetResults();
    }

    /// Three that any race moves on, and one that it doesn't.
    static void GiveQuests() {
        std::vector<QuestData::QuestSlot>& daily = User::Me()->QuestData.Quests.at(0);
        const std::tuple<const char*, int, int> quests[] = {{"FINISH_X_RACES", 2, 3},
                                                            {"DRIVE_X_METERS", 8000, 10'000},
                                                            {"X_PODIUMS_WITHOUT_ITEMS", 1, 2},
                                                            {"X_LAPS", 2, 9}};
        for (const auto& [id, progress, target] : quests) {
            daily.emplace_back().QuestId = id;
            daily.back().Progress = progress;
            daily.back().TargetProgress = target;
        }
    }

    static void LookAtResults(const std::string& view) {
        PublishResults();
        TestRace::ShowResults();
        Frames(2);
        Display::Press(Key::Enter);
        Frames(240);
        const std::vector<Ref<ResultItemHelper>> rows = Scenes::FindAll<ResultItemHelper>();
        ASSERT_EQ(rows.size(), ResultsController::SortedResults.size());
        Look(*rows.front()->object->Root(), "Results" + view);
    }

    Autopilot autopilot;
};

TEST_P(RaceScreens, OfARaceAreWholeFromTheIntroToTheResults) {
    LoadFullGrid();
    GiveQuests();
    Frames(75);
    LookAtDisplay("Intro");

    RaceController::Instance()->startHelper.TrySkipIntro();
    Frames(100);
    LookAtDisplay("Countdown");

    TestRace::Start();
    Frames(60);
    UIController& display = *UIController::Instance();
    display.exitButton->SetActive(false);
    display.onlineRoot->SetActive(true);
    display.onlineRoot->Get<OnlineRaceDisplay>()->ShowTimeLeft(9.9f);
    TestRace::OwnKart()->Get<WeaponController>()->ReceiveItem("BOOSTX3");
    DamageController::OnTakeDamage.Raise(Drivers()[0]->ID, Drivers()[4]->ID, "ROCKET");
    DamageController::OnTakeDamage.Raise(Drivers()[4]->ID, Drivers()[0]->ID, "ROCKET");
    Frames(25);
    display.ActivateWrongWayElements(true);
    LookAtDisplay("Driving");

    display.onlineRoot->SetActive(false);
    TestRace::Finish();
    Frames(100);
    LookAtDisplay("Finish");
    Frames(60);
    Look(*PopupManager::Instance()->object, "RaceQuests");
    LookAtResults("Single");
}

TEST_P(RaceScreens, OfRankedResultsAreWhole) {
    LoadFullGrid();
    MakeRanked();
    LookAtResults("Ranked");
}

TEST_P(RaceScreens, OfAChallengeAreWholeUntilTheTimeIsUp) {
    TestRace::ChooseCareerLevel()->startTime = 3;
    TestRace::Load({.type = GameType::CHALLENGE, .trackID = "Test_Loop"});
    TestRace::Start();
    Frames(60);
    RaceController::Instance()->AddChallengeTime(2, GameType::CHALLENGE);
    Frames(25);
    LookAtDisplay("Challenge");

    TestRace::Finish();
    Frames(100);
    LookAtDisplay("OutOfTime");
}

TEST_P(RaceScreens, OfACareerLevelAreWholeWithItsGoals) {
    const Ref<CareerLevelDef> fireworks = LevelManager::Instance()->CareerCups[0]->careerLevelDefs[6];
    const Ref<CareerLevelDef> level = TestRace::ChooseCareerLevel();
    level->lapCount = 1;
    level->opponents = {fireworks->opponents.front()};
    level->raceGoal = fireworks->extraGoal1;
    level->extraGoal1 = fireworks->raceGoal;
    level->extraGoal2 = fireworks->extraGoal2;
    const Autopilot autopilot;
    TestRace::Load({.type = GameType::CAREER, .trackID = "Test_Loop"});
    TestRace::Start();
    Frames(200);
    LookAtDisplay("Goals");

    TestRace::Finish();
    Frames(100);
    LookAtDisplay("Medals");
    TestRace::ShowResults();
    Frames(400);
    Look(*ResultsController::Instance()->resultCanvasGroup->object, "ResultsMedals");
}

INSTANTIATE_TEST_SUITE_P(Screens, RaceScreens, testing::Values("en", "ru", "zh"),
                         [](const auto& test) { return test.param; });

} // namespace
