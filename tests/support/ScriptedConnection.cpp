/*
 * Puts a connection without a server under the game, so a test can write the server's side itself.
 * Install replaces the factory that makes connections, and EnterRace uses it to bring the game
 * through joining and loading to a started race. What the game sends piles up in a buffer until
 * TakeSent sorts it out.
 */
#include "support/ScriptedConnection.h"

#include "net/game/GameHelper.h"
#include "net/transport/MultiplayerHelper.h"
#include "net/transport/NetUtils.h"
#include "net/transport/SocketHelper.h"
#include "race/core/LevelManager.h"
#include "support/EngineTest.h"
#include "support/TestRace.h"

namespace {

// The game is member 2 here, beside the master, 1, and a bot, 3. Values stand in arrays of one
// because the data is written as a difference, so the spawn order is 3, 1, 2.
constexpr std::string_view roomOfThree = R"({"ClientID": 2, "Room": {"MasterClientID": 1, "Name": "race",
    "RoomData": {"spawnOrder": [[3, 1, 2]], "lap_count": [1], "startTime": [1]},
    "Clients": {
        "a": {"ID": 1, "ClientData": {"User": [{"Id": 101, "Username": "Ada"}]}},
        "b": {"ID": 2, "ClientData": {}},
        "c": {"ID": 3, "IsBot": true, "ClientData": {"User": [{"Id": 3, "Username": "Bolt", "UserData": {"BOT": {"speedMultiplier": 1}}}]}}}}})";

} // namespace

void ScriptedConnection::Install() {
    SocketHelper::Instance()->transport = [](std::string host, int port) {
        return std::make_shared<ScriptedConnection>(std::move(host), port);
    };
}

std::shared_ptr<ScriptedConnection> ScriptedConnection::Newest() {
    // The cast is unchecked: Install must have come before the newest connection was made, and
    // there must be one.
    return std::static_pointer_cast<ScriptedConnection>(SocketHelper::Instance()->AllConnections().back());
}

std::shared_ptr<ScriptedConnection> ScriptedConnection::EnterRace() {
    Install();
    GameHelper::Instance()->Connect({"127.0.0.1", 1, "race"});
    const std::shared_ptr<ScriptedConnection> server = Newest();
    TestEngine::Frames();
    server->ReceivePing(Time::Now());
    server->ReceiveCommand(roomOfThree);
    TestEngine::Frames();
    LevelManager::Instance()->Load("Test_Loop", GameType::MULTIPLAYER);
    TestRace::AwaitGrid();
    TestRace::Start();
    // Throws away what was sent on the way in, so a test sees only what follows.
    server->TakeSent();
    return server;
}

void ScriptedConnection::ReceivePing(double serverTime, double roundTrip) {
    Bytes times;
    // The stamp is set back by the round trip: at 100 seconds and a trip of 0.2, it reads 99.8, as
    // if the ping had left then.
    MultiplayerHelper::BufferAddDouble(times, NetUtils::TimestampSeconds() - roundTrip);
    MultiplayerHelper::BufferAddDouble(times, serverTime);
    Receive({std::move(times), Message::Type::PingPacket});
}

void ScriptedConnection::SendData(Bytes data) {
    MultiplayerHelper::BufferAddBuffer(sent, data);
}

std::vector<std::string> ScriptedConnection::TakeSent(Message::Type type) {
    Bytes unfinished;
    std::vector<std::string> payloads;
    // The buffer is emptied whatever the type, so messages of other types are gone after this call
    // as well.
    for (const Message& message : Message::GetMultiplayerPackets(unfinished, std::exchange(sent, {})))
        if (message.MessageType == type)
            payloads.emplace_back(message.StringValue());
    return payloads;
}
