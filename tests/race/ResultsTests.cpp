#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Camera.h"
#include "kart/physics/KartResetController.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/SceneReferences.h"
#include "race/results/ResultItemHelper.h"
#include "race/results/ResultNameHelper.h"
#include "race/results/ResultsController.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/Near.h"
#include "support/TestRace.h"
#include "ui/popups/PopupManager.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Results : public GameTest {
protected:
    /// In `results`, "#N" stands for the id of the room's member N; the player is the first.
    static void Publish(std::string results) {
        const std::shared_ptr<Room> room = GameHelper::Instance()->GetRoom();
        for (std::size_t at; (at = results.find('#')) != std::string::npos;)
            results.replace(at, 2, std::to_string(room->Clients.at(results[at + 1] - '0')->ID));
        room->RoomData.Set("Results", Json::ParseOrThrow(results));
        ResultsController::SetResults();
    }

    static std::string Standings() {
        const auto& members = GameHelper::Instance()->GetCurrentRoomPlayers();
        std::string standings;
        for (const RaceResult& result : ResultsController::SortedResults)
            standings +=
                fmt::format("#{}:{} ", std::ranges::find(members, result.Player) - members.begin(), result.Placement);
        return standings;
    }

    static void ShowPodium() {
        TestRace::ShowResults();
        Frames(2);
        Display::Press(Key::Enter);
        Frames(180);
    }

    static std::vector<Ref<ResultItemHelper>> Rows() { return Scenes::FindAll<ResultItemHelper>(); }
};

TEST_F(Results, AreSortedByTimeWithThoseWhoDidNotFinishLast) {
    const struct {
        std::string published, standings;
        int ownPlace;
    } cases[] = {
        {R"([{"ClientID": #0}, {"ClientID": #1, "TotalTime": 0}, {"ClientID": #2, "TotalTime": 90.5}])",
         "#2:1 #1:3 #0:3 ", 3},
        {R"([{"ClientID": #1, "TotalTime": 80}, {"ClientID": #0, "TotalTime": 80}])", "#1:1 #0:2 ", 2},
        {R"([{"ClientID": #0, "TotalTime": 70, "Placement": 4}, {"ClientID": #1, "TotalTime": 80}])", "#0:4 #1:1 ", 4},
        {R"([{"ClientID": 777777, "TotalTime": 1}, 5, {"ClientID": #2, "TotalTime": "x"}, {"ClientID": #1, "TotalTime": 9}])",
         "#1:1 #2:4 ", 6},
    };
    for (const auto& each : cases) {
        Publish(each.published);
        EXPECT_EQ(Standings(), each.standings);
        EXPECT_EQ(ResultsController::GetLatestPlayerPlacement(), each.ownPlace);
    }
}

TEST_F(Results, EveryDriverOfAFullGridStandsOnOrBesideThePodiumWhichFacesItsAudience) {
    const Autopilot autopilot;
    TestRace::Load(TestRace::Short(7));
    TestRace::Start();
    TestRace::Finish();
    const Ref<Transform> location = SceneReferences::Instance()->podiumLocation;
    location->SetEuler({0, 0, 0});
    ShowPodium();

    const Ref<Camera> camera = Camera::Main();
    EXPECT_EQ(Scenes::FindAll<Camera>().size(), 1);
    EXPECT_GT(location->ToLocal(camera->transform->Position()).z, 10);
    const std::vector<Ref<ResultNameHelper>> plates = Scenes::FindAll<ResultNameHelper>();
    ASSERT_EQ(plates.size(), 9);
    EXPECT_EQ(plates[0]->nameText->GetText(), ResultsController::SortedResults[0].Player->Username());
    for (const Ref<ResultNameHelper>& plate : plates) {
        EXPECT_TRUE((Rect{0, 0, 1, 1}.Contains(camera->WorldToViewport(plate->transform->Position()).XY())));
        EXPECT_EQ(plate->canvasGroup->alpha, 0);
    }

    // Sliding the rows away shows the names; a change of mind half way brings the rows back to where they were.
    const Vec3 firstRow = Rows()[0]->transform->Position();
    Display::Press(Key::Tab);
    Frames(25);
    EXPECT_LT(Rows()[0]->transform->Position().y, -30);
    EXPECT_EQ(plates[0]->canvasGroup->alpha, 1);
    for (int press = 0; press < 3; ++press)
        Display::Press(Key::Tab);
    Frames(25);
    EXPECT_THAT(Rows()[0]->transform->Position(), IsNear(firstRow, 0.01f));
}

TEST_F(Results, NoFrameDressesTwoDrivers) {
    TestRace::Load(TestRace::Short(2));
    Publish(
        R"([{"ClientID": #0, "TotalTime": 60}, {"ClientID": #1, "TotalTime": 61}, {"ClientID": #2, "TotalTime": 62}])");
    TestRace::ShowResults();
    const auto plates = [] { return Scenes::FindAll<ResultNameHelper>().size(); };
    for (std::size_t before = plates(); before < 4; before = plates()) {
        Frames();
        ASSERT_EQ(plates(), before + 1);
    }
}

TEST_F(Results, TheOwnKartMayBePutBackOnTheTrackBehindThePodium) {
    const Autopilot autopilot;
    TestRace::Load(TestRace::Short(1));
    TestRace::Start();
    TestRace::Finish();
    ShowPodium();
    EXPECT_NO_THROW(TestRace::OwnKart()->Get<KartResetController>()->ResetToTrack());
    Frames(100);
}

TEST_F(Results, RowsTellTimesOrWhyThereAreNoneAndABrokenRecordCostsOnlyItsName) {
    TestRace::Load();
    const std::shared_ptr<Room> room = GameHelper::Instance()->GetRoom();
    room->RoomData.Set("gameid", 42);
    room->Clients[0]->ClientData.Set("LapTimes", Json::List({41.5, 41.957}));
    room->Clients[2]->User->UserData.Find("KART")->Set("LEVEL", "high");
    Publish(
        R"([{"ClientID": #0, "TotalTime": 83.457}, {"ClientID": #1, "TotalTime": 0}, {"ClientID": #2, "TotalTime": -1}])");
    ShowPodium();

    std::vector<std::string> rows;
    for (const Ref<ResultItemHelper>& row : Rows())
        rows.push_back(fmt::format("{} {} {} ({})", row->position->GetText(), row->name->GetText(),
                                   row->time->GetText(), row->lapTimes->GetText()));
    EXPECT_THAT(rows, ElementsAre("1. Player 01:23.45 (00:41.50, 00:41.95)", "- Bot #1 DNF (DNF)",
                                  "- ERROR DISCONNECTED (DISCONNECTED)"));
    EXPECT_TRUE(Display::Shows(" ID: 42"));
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(Results, OfARankedRaceTellWhatItPaidAndWaitForTheLoginBeforeTheMenu) {
    TestRace::Load();
    GameHelper& game = *GameHelper::Instance();
    game.netClient.Room = game.GetRoom();
    game.netClient.Me = game.GetPlayer();
    GameManager::SetGameType(GameType::MULTIPLAYER);
    GameHelper::Instance()->GetRoom()->RoomData.Set("queue", "Ranked");
    Shared::sharedData().ZestPassData.ZestPassEnabled = true;
    Shared::sharedData().ZestPassData.TokensPerPlacement = {9, 6};
    User::CachedZestPassFreeTokens = 4;
    Publish(R"([{"ClientID": #1, "TotalTime": 60, "DeltaSkillRating": 7},
                {"ClientID": #0, "TotalTime": 61, "HasChest": false},
                {"ClientID": #2, "TotalTime": 0, "DeltaSkillRating": -12}])");
    ShowPodium();

    std::vector<std::string> rows;
    for (const Ref<ResultItemHelper>& row : Rows())
        rows.push_back(fmt::format("{} {} {} tokens{}", row->deltaText->GetText(), row->deltaText->GetColor().Hex(),
                                   row->passTokensGainedText->GetText(),
                                   row->chestContainer->ActiveSelf() ? ", chest" : ""));
    EXPECT_THAT(rows, ElementsAre("+7 4BE35AFF 9 tokens, chest", "0 FFFFFFFF 4 tokens", "-12 FF5A4EFF 0 tokens"));
    EXPECT_FALSE(Display::Shows("Race again"));

    Display::Press(Key::Enter);
    Backend::OnLogin.Raise(false);
    EXPECT_FALSE(LevelManager::Instance()->IsLoading());
    Backend::OnLogin.Raise(true);
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
}

TEST_F(Results, ARefusedNameIsTakenBack) {
    TestRace::Load();
    Publish(R"([{"ClientID": #0, "TotalTime": 60}])");
    const Ref<CareerCupDef> firstCup = Assets::Make<CareerCupDef>();
    GameManager::careerLevel = firstCup->careerLevelDefs.emplace_back(Assets::Make<CareerLevelDef>());
    LevelManager::Instance()->CareerCups = {firstCup};
    FtueCupController::Instance()->cupIndex = 0;
    ShowPodium();

    // No server is there to accept it.
    Input::FeedText(" the Idiot");
    Frames();
    PopupManager::Instance()->CurrentOpenPopup()->OkButton();
    EXPECT_EQ(Rows()[0]->name->GetText(), "Player the *****");
    EXPECT_TRUE(RunUntil([] {
        return PopupManager::Instance()->IsPopupActiveWithHeaderAndContent("Server error", "could not be saved");
    }));
    EXPECT_EQ(Rows()[0]->name->GetText(), "Player");
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("ErrorPopup")));
}

TEST_F(Results, ATimeTrialKeepsTheBestTimeOfItsTrackAndKart) {
    for (const auto& [time, best] : {std::pair{60, 60}, {70, 60}, {50, 50}}) {
        TestRace::Load({.type = GameType::TIME_TRIAL, .trackID = "Test_Loop"});
        Publish(fmt::format(R"([{{"ClientID": #0, "TotalTime": {}}}])", time));
        ShowPodium();
        Display::Press(Key::Enter);
        ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
        EXPECT_THAT(User::Me()->Highscores, ElementsAre(testing::Field(&BackendHighscore::Score, best)));
    }
}

TEST_F(Results, ThatNeverComeLeadBackToTheMenu) {
    TestRace::Load();
    PopupManager::Instance()->OpenPopup("RaceResultsTimeoutPopup");
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }, 2.5));
    EXPECT_FALSE(PopupManager::Instance()->IsPopupActive());
}

} // namespace
