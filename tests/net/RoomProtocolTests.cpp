#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/documents/Delta.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/ChatHelper.h"
#include "net/servers/Hosts.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/ui/UIController.h"
#include "services/ads/AdManager.h"
#include "support/AnalyticsRecorder.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/ScriptedConnection.h"

using testing::Contains, testing::AllOf, testing::ContainsRegex, testing::Each, testing::ElementsAre, testing::EndsWith,
    testing::IsEmpty, testing::MatchesRegex, testing::Not, testing::SizeIs, testing::StartsWith;

namespace {

class TestChat : public ChatHelper<TestChat> {};

/// The test plays the server, word for word.
class RoomProtocol : public GameTest {
protected:
    RoomProtocol() {
        ScriptedConnection::Install();
        User::Me()->UserGuid = "GUID";
    }
    ~RoomProtocol() override { CutHandles(); }

    void AwaitConnection() {
        server = ScriptedConnection::Newest();
        Frames();
    }
    void Tell(std::string_view command) {
        server->ReceiveCommand(command);
        Frames();
    }
    void JoinAsSecond() {
        game.Connect({"127.0.0.1", 1, "room"});
        AwaitConnection();
        Tell(R"({"ClientID": 2, "Room": {"MasterClientID": 1, "Name": "room", "RoomData": {"laps": [3]},
                 "Clients": {"x": {"ID": 1, "ClientData": {"User": [{"Id": 7, "Username": "Ada"}]}},
                             "y": {"ID": 2, "ClientData": {"forged": [true]}}}}})");
        server->TakeSent();
    }
    std::vector<std::string> Sent() {
        Frames();
        return server->TakeSent();
    }
    /// In the middle of it, by the exit button.
    void LeaveRace(bool isWithFriends) {
        JoinAsSecond();
        Tell(isWithFriends ? R"({"RoomData": {"spawnOrder": [[1, 2]]}})"
                           : R"({"RoomData": {"spawnOrder": [[1, 2]], "queue": ["Ranked"]}})");
        CustomRaceHelper::IsCustomRace = isWithFriends;
        LevelManager::Instance()->Load("Test_Loop", GameType::MULTIPLAYER);
        ASSERT_TRUE(RunUntil([] { return RaceController::Instance() && !LevelManager::Instance()->IsLoading(); }));
        UIController::OnExitButton.Raise();
        ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
    }

    GameHelper& game = *GameHelper::Instance();
    std::shared_ptr<ScriptedConnection> server;
};

TEST_F(RoomProtocol, JoinsWithTheWholeUserAndThenSendsOnlyWhatChanges) {
    game.Connect({"127.0.0.1", 1, "room", Json::Object({{"laps", 3}})});
    AwaitConnection();
    EXPECT_THAT(Sent(), ElementsAre(R"({"Room":"room","ClientData":{"User":[)" + User::Me()->GetPublicObject().Text() +
                                    R"(]},"UniqueId":"GUID","RoomData":{"laps":3}})"));

    Tell(R"({"ClientID": 4, "Room": {"MasterClientID": 4, "RoomData": {"laps": [3]}, "Clients": {"4": {"ID": 4}}}})");
    game.UpdateClientData("isReady", true);
    game.UpdateClientData("isReady", true);
    game.UpdateClientData("isReady", false);
    game.UpdateRoomData("bots", true);
    game.UpdateRoomData("laps", 5);
    game.KickPlayer(9);
    EXPECT_THAT(Sent(), ElementsAre(R"({"ID":4,"ClientData":{"isReady":[true]}})",
                                    R"({"ID":4,"ClientData":{"isReady":[true,false]}})",
                                    R"({"RoomData":{"laps":[3],"bots":[true]}})", R"({"RoomData":{"laps":[3,5]}})",
                                    R"({"Kick":9})"));
}

TEST_F(RoomProtocol, FollowsWhoComesAndGoes) {
    JoinAsSecond();
    EXPECT_FALSE(game.GetPlayer()->ClientData.Has("forged"));
    std::string events;
    const auto note = [&](const char* what) {
        return [&events, what](std::shared_ptr<Player> member) { events += what + member->ToString() + "; "; };
    };
    GameHelper::OnPlayerJoined.Add(this, note("joined "));
    GameHelper::OnPlayerDataChanged.Add(this, note("changed "));
    GameHelper::OnPlayerLeft.Add(this, note("left "));
    GameHelper::OnMasterChanged.Add(this, note("master "));
    const Ref<SceneObject> mine = SceneObject::CreateEmpty("Mine");
    for (const std::int64_t item : {0, 77})
        game.GetRoom()->Master()->RegisterItem(item, mine, true, true, {}, {}, 1);

    Tell(R"({"Client": {"ID": 3, "ClientData": {"User": [{"Username": "Bo"}]}}})");
    Tell(R"({"Client": {"ID": 3, "ClientData": {"User": {"Username": ["Bo", "Cy"]}}}})");
    Tell(R"({"ClientLeft": 1, "MasterID": 3})");
    Tell(R"({"ClientLeft": 1, "MasterID": 3})");
    EXPECT_EQ(events, "changed 3. Bo; joined 3. Bo; changed 3. Cy; master 3. Cy; left 1. Ada; ");
    EXPECT_THAT(TakeErrors(), ElementsAre("ClientLeft: player not found: 1"));
    EXPECT_THAT(game.GetRoom()->DisconnectedClients, SizeIs(1));
    EXPECT_THAT(game.GetRoom()->Master()->PlayerItems, ElementsAre(testing::Key(77)));
}

TEST_F(RoomProtocol, TheMasterTellsTheLooksOfEachBotAtOnce) {
    JoinAsSecond();
    Tell(R"({"ClientLeft": 1, "MasterID": 2})");
    Tell(
        R"({"Client": {"ID": 5, "IsBot": true, "ClientData": {"User": [{"UserData": {"KART": {"KART": "KART_QUAD"}}}]}}})");
    const std::vector<std::string> sent = Sent();
    ASSERT_THAT(sent, ElementsAre(StartsWith(R"({"ID":5,"ClientData":)")));
    const Json looks = Patch(Json::Object(), Json::ParseOrThrow(sent[0])["ClientData"])["User"]["UserData"];
    EXPECT_EQ(looks["KART"]["KART"], Json("KART_QUAD"));
    EXPECT_TRUE(looks.Has("CHARACTER"));
}

TEST_F(RoomProtocol, CommandsThatMakeNoSenseChangeNothing) {
    JoinAsSecond();
    for (const char* command :
         {"[]", "{", R"({"RoomData": [5]})", R"({"RoomData": {"laps": {"_t": "a", "_9": [1, 0, 0]}}})",
          R"({"Client": 1})", R"({"Client": {"ID": -1}})", R"({"ClientID": "x"})",
          R"({"Client": {"ID": 1, "ClientData": ["x"]}})", R"({"ClientLeft": {}})"}) {
        Tell(command);
        EXPECT_THAT(TakeErrors(), Not(IsEmpty())) << command;
        EXPECT_EQ(game.GetRoom()->RoomData.Text(), R"({"laps":3})") << command;
        EXPECT_EQ(game.GetRoom()->Master()->Username(), "Ada") << command;
    }
}

TEST_F(RoomProtocol, AKickIsToldAsOneThoughTheServerHasHungUpAlready) {
    std::vector<DisconnectReason> reasons;
    GameHelper::OnDisconnected.Add(this, [&](DisconnectReason reason) { reasons.push_back(reason); });
    ASSERT_TRUE(OpenScene("mainmenu"));
    for (const char* notice :
         {R"({"Kicked": false})", R"({"Kicked": true})", R"({"Kicked": true, "Reason": "RACE_ACTIVE"})"}) {
        JoinAsSecond();
        server->ReceiveCommand(notice);
        server->HangUp();
        Frames(30);
    }
    EXPECT_THAT(reasons,
                ElementsAre(DisconnectReason::SERVER_CLOSED, DisconnectReason::KICKED, DisconnectReason::RACE_ACTIVE));
    EXPECT_THAT(Display::Words(), Contains(StartsWith("The race has already begun.")));
    EXPECT_THAT(TakeErrors(), Contains("KICKED").Times(2));
}

TEST_F(RoomProtocol, ALossWhileTheTrackLoadsLeadsBackToTheMenu) {
    JoinAsSecond();
    Tell(R"({"RoomData": {"spawnOrder": [[1, 2]]}})");
    LevelManager::Instance()->Load("Test_Loop", GameType::MULTIPLAYER);
    server->HangUp();
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
    Frames(10);
    EXPECT_THAT(TakeErrors(), ElementsAre(EndsWith("The connection was lost.")));
}

TEST_F(RoomProtocol, LeavingALeagueRaceCountsTowardsTheNextBreakAndLeavingFriendsDoesNot) {
    game.FinishedLastMatchmakingRace = true;
    for (const bool isWithFriends : {true, false}) {
        LeaveRace(isWithFriends);
        EXPECT_EQ(AdManager::GetRacesSinceInterstitial(), isWithFriends ? 0 : 1);
    }
}

TEST_F(RoomProtocol, LeavingALeagueRaceEndsAWinStreakAndLeavingFriendsDoesNot) {
    User::Me()->UserData.Set("PlayerStats", Json::Object({{"CurrentWinStreak", 4}}));
    Backend::OnBackendUpdate.Raise();
    for (const bool isWithFriends : {true, false}) {
        LeaveRace(isWithFriends);
        Backend::OnBackendUpdate.Raise();
        EXPECT_EQ(User::Me()->UserData["PlayerStats"].Get("CurrentWinStreak", -1), isWithFriends ? 4 : 0);
    }
}

TEST_F(RoomProtocol, LeavingFriendsIsReportedAsThat) {
    const std::shared_ptr<AnalyticsRecorder> recorder = AnalyticsRecorder::Begin();
    for (const bool isWithFriends : {true, false})
        LeaveRace(isWithFriends);
    EXPECT_THAT(recorder->NamesWith("race_"), ElementsAre("race_custom_disconnected", "race_league_disconnected"));
}

TEST_F(RoomProtocol, AMatchIsAnnouncedOnceAllHaveComeOrHadTheirTime) {
    ASSERT_TRUE(OpenScene("mainmenu"));
    Hosts::testHost = "127.0.0.1";
    MatchmakingHelper& matchmaking = *MatchmakingHelper::Instance();
    matchmaking.SetQueue("Ranked");
    matchmaking.Connect();
    Hosts::testHost.clear();
    AwaitConnection();
    EXPECT_THAT(Sent(), ElementsAre(AllOf(ContainsRegex(R"(^\{"Room":"GUID[-0-9a-f]{36}","ClientData":\{"User":\[)"),
                                          EndsWith(R"(],"Pings":[[]],"Queue":["Ranked"]},"UniqueId":"GUID"})"))));

    Tell(R"({"Matchmaking": {"Game": {"MatchFound": false}}})");
    Tell(R"({"Matchmaking": {"Game": {"MatchFound": true, "Room": "r", "Scene": "Test_Loop", "Mirrored": true,
             "Server": {"Host": "127.0.0.1", "GamePort": 9}}, "Clients": [{"Id": 7}]}})");
    EXPECT_FALSE(matchmaking.IsConnected());
    AwaitConnection();
    EXPECT_EQ(server->Port, 9);
    server->ReceivePing(0);
    Tell(R"({"ClientID": 1, "Room": {"Name": "r", "RoomData": {"max_players": [1], "spawnOrder": [[1]]},
             "Clients": {"1": {"ID": 1}}}})");
    const auto isLoading = [] { return LevelManager::Instance()->IsLoading(); };
    EXPECT_FALSE(RunUntil(isLoading, 14.9));
    EXPECT_TRUE(RunUntil(isLoading, 0.2));
    EXPECT_TRUE(LevelManager::Instance()->IsMirrored() && MatchmakingHelper::IsMatchmaking());
    EXPECT_FALSE(matchmaking.IsMatchFound());
}

TEST_F(RoomProtocol, AChatHoldsLinesBackAndReturnsToARoomUntilItIsLeft) {
    const Ref<TestChat> chat = Make<TestChat>();
    const auto history = [&] {
        std::vector<std::string> lines;
        for (const Message& message : chat->messages)
            lines.push_back((*message.Json())["Content"].AsText());
        return lines;
    };
    chat->KeepConnected = true;
    chat->SendMessage("hi");
    chat->Connect({"127.0.0.1", 1, "chat"});
    AwaitConnection();
    Tell(R"({"ClientID": 1, "Room": {}})");
    EXPECT_THAT(
        server->TakeSent(Message::Type::RelayPacket),
        ElementsAre(MatchesRegex(
            R"(\{"MessageType":0,"Timestamp":"[-0-9T:.]+Z","Username":"Player","UserId":-?[0-9]+,"Content":"hi"\})")));
    Tell(R"({"Client": {"ID": 2, "ClientData": {"User": [{"Username": "Bo"}]}}})");
    EXPECT_THAT(history(), ElementsAre("Connected.", "hi", "Bo has joined."));

    // The server answers in turn, and so has dealt with the line.
    server->ReceivePing(0);
    Frames();
    server->HangUp();
    EXPECT_FALSE(RunUntil([&] { return chat->netClient.Tcp && chat->netClient.Tcp != server; }, 4.9));
    EXPECT_TRUE(RunUntil([&] { return chat->IsConnected(); }, 0.5));
    EXPECT_THAT(history(), IsEmpty());
    ScriptedConnection::Newest()->ReceiveCommand(R"({"ClientID": 1, "Room": {}})");
    Frames();
    EXPECT_THAT(ScriptedConnection::Newest()->TakeSent(Message::Type::RelayPacket), IsEmpty());

    ScriptedConnection::Newest()->HangUp();
    ScriptedConnection::isServerAway = true;
    EXPECT_FALSE(RunUntil([&] { return chat->IsConnected(); }, 30));
    ScriptedConnection::isServerAway = false;
    EXPECT_TRUE(RunUntil([&] { return chat->IsConnected(); }, 5.1));
    EXPECT_THAT(TakeErrors(), Each(StartsWith("Tcp connection failed")));

    ScriptedConnection::Newest()->HangUp();
    Frames();
    chat->Disconnect(DisconnectReason::GRACEFUL);
    EXPECT_FALSE(RunUntil([&] { return chat->IsConnected(); }, 6));
}

} // namespace
