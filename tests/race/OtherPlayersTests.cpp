#include "backend/player/User.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/ghosts/GhostData.h"
#include "race/ghosts/GhostPlayer.h"
#include "race/results/ResultsController.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "weapons/pickups/CoinController.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

/// What other devices send, or fail to, must not break the race on this one.
class OtherPlayers : public GameTest {
protected:
    static std::shared_ptr<Room> GetRoom() { return GameHelper::Instance()->GetRoom(); }

    /// Asks for a race in which the first rival is a person on another device.
    static std::shared_ptr<Player> AskForRaceWithGuest() {
        StartRace(TestRace::Short());
        const std::shared_ptr<Player> guest = GetRoom()->Clients.at(1);
        guest->IsBot = false;
        return guest;
    }

    static void LoadTimeTrialWith(std::string_view ghost) {
        GameManager::timeTrialData = GhostDataProcessor::GetGhost(ghost);
        TestRace::Load({.type = GameType::TIME_TRIAL, .trackID = "Test_Loop"});
        TestRace::Start();
    }

    static void CallPodium(RPCHelper::Arguments arguments) {
        GameHelper::Instance()->rpcHelper.Parse(RPCHelper::CreateRPC("PlayerEnterPodium", std::move(arguments)));
    }

    const Autopilot autopilot;
};

TEST_F(OtherPlayers, ABrokenGhostIsLeftOutAndTheRaceStarts) {
    for (const char* broken : {"{", "[]", R"({"Metadata": {"Time": "x"}})"}) {
        LoadTimeTrialWith(broken);
        EXPECT_EQ(Scenes::FindAll<LapCheck>().size(), 1u) << broken;
        EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Could not spawn the kart of 2. Ghost #")).Times(1));
    }
    LoadTimeTrialWith(TestRace::StraightGhost());
    EXPECT_EQ(Scenes::FindFirst<GhostPlayer>()->object->name, "Ghost #'s Ghost");
}

TEST_F(OtherPlayers, ABrokenRecordCostsOnlyItsOwnKart) {
    StartRace(TestRace::Short());
    GetRoom()->Clients.at(1)->User->UserData.Set("BOT", "nonsense");
    TestRace::AwaitGrid();
    TestRace::Start();
    EXPECT_EQ(Scenes::FindAll<LapCheck>().size(), 2u);
    TestRace::Finish();
    EXPECT_EQ(ResultsController::SortedResults.size(), 3u);
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Could not spawn the kart of 2. Bot #1")).Times(1));
}

TEST_F(OtherPlayers, TheRaceGoesOnWhenSomebodyLeaves) {
    TestRace::Load(TestRace::Short(3));
    TestRace::Start();
    const std::shared_ptr<Player> leaver = GetRoom()->Clients.back();
    const Ref<CoinController> coin = Scenes::FindFirst<CoinController>();
    coin->Collect(leaver->Kart());

    GetRoom()->Clients.pop_back();
    GetRoom()->DisconnectedClients.push_back(leaver);
    GameHelper::OnPlayerLeft.Raise(leaver);
    Frames(50);
    EXPECT_FALSE(leaver->Kart());
    EXPECT_TRUE(coin && coin->object->ActiveInHierarchy());

    CallPodium({leaver->User->Id});
    TestRace::Finish();
    EXPECT_EQ(ResultsController::SortedResults.back().Player, leaver);
}

TEST_F(OtherPlayers, CanSendNoKartToThePodiumThatIsDrivenHere) {
    const std::shared_ptr<Player> guest = AskForRaceWithGuest();
    TestRace::AwaitGrid();
    TestRace::Start();
    const RPCHelper::Arguments ignored[] = {
        {}, {std::string("2")}, {2.0f}, {User::Me()->Id}, {GetRoom()->Clients.back()->User->Id}};
    for (const RPCHelper::Arguments& arguments : ignored)
        CallPodium(arguments);
    EXPECT_EQ(Scenes::FindAll<LapCheck>().size(), 3u);

    const Ref<CoinController> coin = Scenes::FindFirst<CoinController>();
    coin->Collect(guest->Kart());
    CallPodium({guest->User->Id});
    EXPECT_FALSE(guest->Kart()->ActiveSelf());
    EXPECT_FALSE(guest->Kart()->Get<MultiplayerCar>()->LinkedItems.at(0)->ActiveSelf());
    Frames(50);
    EXPECT_TRUE(coin->object->ActiveInHierarchy()) << "what was flying to the kart comes back";
}

TEST_F(OtherPlayers, TellTheirLapsAndNonsenseIsIgnored) {
    const std::shared_ptr<Player> guest = AskForRaceWithGuest();
    TestRace::AwaitGrid();
    TestRace::Start();
    const Ref<LapCheck> kart = guest->Kart()->Get<LapCheck>();
    const auto receive = [&](std::string_view clientData) {
        guest->ClientData = Json::ParseOrThrow(clientData);
        GameHelper::OnPlayerDataChanged.Raise(guest);
    };

    receive(R"({"LapsCompleted": 1, "TargetCheckPoint": 2})");
    EXPECT_EQ(kart->GetCompletedLaps(), 1);
    receive(R"({"TotalTime": "x", "LapsCompleted": 1e30, "TargetCheckPoint": []})");
    EXPECT_EQ(kart->TargetCheckpoint, 2);
    EXPECT_FALSE(GetRoom()->HasAnyoneFinished());

    receive(R"({"TotalTime": 20.5})");
    Frames(50);
    const float limit = RaceController::Instance()->RaceTimeLeft();
    Frames(50);
    EXPECT_GT(limit, 1);
    EXPECT_NEAR(RaceController::Instance()->RaceTimeLeft(), limit - 1, 0.01);
}

} // namespace
