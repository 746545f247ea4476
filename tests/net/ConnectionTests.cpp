#include "engine/describe/Enums.h"
#include "net/game/GameHelper.h"
#include "net/transport/SocketHelper.h"
#include "net/transport/TcpConnection.h"
#include "support/GameTest.h"
#include "support/Loopback.h"
#include "support/ScriptedConnection.h"

#include <filesystem>

using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::SizeIs;
using namespace std::string_literals;

namespace {

Message KartState(char owner, std::string_view state) {
    return Message::Relay(ToBytes(fmt::format("{}{}{}ITEM_", owner, "\0\0\0"s, state)));
}

std::string OnTheWire(std::initializer_list<Message> messages) {
    Bytes stream;
    for (const Message& message : messages)
        message.AppendFrame(stream);
    return std::string(AsText(stream));
}

TEST(MessageFrames, AreCutAlikeWhereverTheStreamIsBroken) {
    EXPECT_EQ(OnTheWire({Message::Command(Json::Object()), Message::Relay(ToBytes("abc"))}), "e30=\xFDYWJj\xFF");

    const Bytes stream = ToBytes("e30=\xFD\xFE"
                                 "YWJj\xFFno base64\x80YW");
    for (std::size_t cut = 0; cut <= stream.size(); ++cut) {
        Bytes unfinished;
        std::vector<std::string> found;
        for (const auto piece : {std::span(stream).first(cut), std::span(stream).subspan(cut)})
            for (const Message& each : Message::GetMultiplayerPackets(unfinished, piece))
                found.push_back(fmt::format("{} {} {}", int(each.MessageType), each.StringValue(), each.IsCompressed));
        EXPECT_THAT(found, ElementsAre("253 {} false", "254  false", "255 abc false", "128 no base64 true")) << cut;
        EXPECT_EQ(AsText(unfinished), "YW");
    }
}

TEST(MessageFrames, ThatHadToWaitKeepOnlyEachKartsNewestState) {
    const Message first = Message::Command(1), second = Message::Relay(ToBytes("weapon"));
    const Bytes writes[] = {ToBytes(OnTheWire({KartState(5, "a"), first, KartState(9, "b")})),
                            ToBytes(OnTheWire({KartState(9, "c"), KartState(5, "d"), second}))};
    EXPECT_EQ(AsText(TcpConnection::Merge(writes)), OnTheWire({first, second, KartState(5, "d"), KartState(9, "c")}));
}

class Connections : public GameTest {
protected:
    Connections() {
        SocketConnection::OnConnected.Add(this, [this](SocketConnection&) { events += "up;"; });
        SocketConnection::OnConnectionFailed.Add(this, [this](SocketConnection&) { events += "failed;"; });
        SocketConnection::OnDataReceived.Add(this, [this](SocketConnection&, const Message& message) {
            events += fmt::format("{};", message.IsPing() ? "ping" : message.StringValue());
        });
        SocketConnection::OnDisconnected.Add(
            this, [this](SocketConnection&, DisconnectReason reason) { events += EnumName(reason) + ";"; });
    }
    ~Connections() override { CutHandles(); }

    static std::shared_ptr<SocketConnection> Open(int port) {
        return SocketHelper::Instance()->CreateConnection("127.0.0.1", port);
    }
    static bool AwaitAllEnded() {
        return RunUntilReally([] { return SocketHelper::Instance()->AllConnections().empty(); });
    }
    std::shared_ptr<ScriptedConnection> OpenScripted() {
        ScriptedConnection::Install();
        Open(1);
        Frames();
        return ScriptedConnection::Newest();
    }

    LoopbackListener listener;
    std::string events;
};

TEST_F(Connections, SendWhatWasWrittenEarlyAndDeliverAllBeforeTheEnd) {
    const std::shared_ptr<SocketConnection> connection = Open(listener.Port());
    connection->Send(Message::Relay(ToBytes("abc")));
    EXPECT_THROW(connection->Send(Message::Relay(Bytes(24'573))), std::length_error);
    ASSERT_TRUE(RunUntilReally([&] { return connection->IsConnected() && !connection->HasBacklog(); }));
    {
        const Descriptor server = listener.Accept();
        EXPECT_EQ(LoopbackListener::Receive(server), "YWJj\xFF");
        LoopbackListener::Send(server, "e30=\xFDYWJj\xFF");
    }
    ASSERT_TRUE(AwaitAllEnded());
    EXPECT_EQ(events, "up;{};abc;SERVER_CLOSED;");
}

TEST_F(Connections, TellOfARefusalAndNothingOfAnAttemptThatWasGivenUp) {
    Open(listener.Port())->Disconnect();
    Open(LoopbackListener().Port());
    ASSERT_TRUE(AwaitAllEnded());
    Frames();
    EXPECT_EQ(events, "failed;CONNECTION_FAILED;");
    EXPECT_FALSE(listener.Accept(0));
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("connection failed to 127.0.0.1")));
}

TEST_F(Connections, HangUpOnAFrameWithoutAnEnd) {
    OpenScripted()->DataReceived(Bytes(Message::maxFrameSize + 1, 'A'));
    Frames();
    EXPECT_EQ(events, "up;ERROR;");
    EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(Connections, TakeTheServersClockFromTheQuickestPingUnlessItHasDrifted) {
    const std::shared_ptr<ScriptedConnection> server = OpenScripted();
    const struct {
        double serverTime, roundTrip, estimate;
    } answers[] = {{100, 0.2, 100.1},
                   {100, 0.3, 100.1},
                   {100.1, 0.1, 100.15},
                   {100.2, 0.4, 100.4},
                   // Held up on its way back.
                   {100.2, 0.8, 100.4}};
    for (const auto& [serverTime, roundTrip, estimate] : answers) {
        server->ReceivePing(serverTime, roundTrip);
        EXPECT_NEAR(server->Ping()->RealServerTime(), estimate, 1e-4);
    }
    Frames(200);
    EXPECT_NEAR(server->Ping()->RealServerTimeFixedTime(), 104.4, 1e-3);

    // The clock of the steps bears being a few of them off, but not ten.
    for (const auto& [serverTime, afterAStep] : {std::pair{104.46, 104.42}, {104.6, 104.62}}) {
        server->ReceivePing(serverTime);
        Frames();
        EXPECT_NEAR(server->Ping()->RealServerTimeFixedTime(), afterAStep, 1e-3);
    }
    // The further steps of a frame that catches up don't carry it past the server's.
    server->FixedUpdate();
    EXPECT_NEAR(server->Ping()->RealServerTimeFixedTime(), 104.62, 1e-3);
}

TEST_F(Connections, LeaveNothingBehindAfterAThousandRooms) {
    const auto entriesOf = [](const char* folder) {
        return std::ranges::distance(std::filesystem::directory_iterator(folder));
    };
    GameHelper& game = *GameHelper::Instance();
    std::vector<std::weak_ptr<void>> left;
    const auto visit = [&](int times) {
        for (int time = 0; time < times; ++time) {
            game.Connect({"127.0.0.1", listener.Port(), "room"});
            Frames();
            const Descriptor server = listener.Accept();
            LoopbackListener::Send(
                server, AsText(Message::Command(
                                   Json::ParseOrThrow(
                                       R"({"ClientID": 2, "Room": {"Clients": {"1": {"ID": 1}, "2": {"ID": 2}}}})"))
                                   .Frame()));
            EXPECT_TRUE(RunUntilReally([&] { return game.netClient.Room->HasJoinedRoom; }));
            left.insert(left.end(), {game.netClient.Tcp, game.GetRoom(), game.GetRoom()->GetPlayer(1)});
            game.Disconnect(DisconnectReason::GRACEFUL);
        }
        EXPECT_TRUE(AwaitAllEnded());
        std::erase_if(left, [](const std::weak_ptr<void>& each) { return each.expired(); });
        return std::tuple(entriesOf("/proc/self/task"), entriesOf("/proc/self/fd"), left.size(),
                          Scenes::LiveObjectCount());
    };
    const auto afterTen = visit(10);
    EXPECT_EQ(visit(990), afterTen);
}

} // namespace
