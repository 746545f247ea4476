#include "backend/client/Authorization.h"
#include "engine/describe/Description.h"
#include "localserver/sockets/SocketLoop.h"
#include "support/PlayerTest.h"
#include "support/RoomPeer.h"
#include "support/SocketPeer.h"

#include <list>

namespace {

class ServerSockets : public PlayerTest {
protected:
    Account NewPlayer() {
        Account player;
        server->Run([&](ServerWorld& world) { player = RoomPeer::NewPlayer(world); });
        return player;
    }

    bool AwaitLoad(LocalServer::Load load) {
        return RunUntilReally([&] { return server->CurrentLoad() == load; });
    }

    /// The server's allowances are by the second, and each call begins a new one.
    bool IsRelayed(const SocketPeer& sender, SocketPeer& receiver, size_t size = 8) {
        server->Clock().Advance(1);
        return sender.Send(Message::Relay(Bytes(size, 'x'))) &&
               receiver.Await(Message::Type::RelayPacket).Data.size() == size;
    }

    static auto CountIn(const char* folder) { return std::distance(std::filesystem::directory_iterator(folder), {}); }
};

} // namespace

TEST_F(ServerSockets, IdleConnectionsBlockNobody) {
    std::list<SocketPeer> idle;
    for (int i = 0; i < 20; ++i)
        idle.emplace_back(port).Send("POST /user/login HTTP/1.1\r\nContent-Length: 9\r\n\r\n{");
    const SocketPeer caller(port);
    caller.Send("GET /servers HTTP/1.1\r\n\r\n");
    EXPECT_THAT(LoopbackListener::Receive(caller.socket), testing::HasSubstr(R"("Host":"127.0.0.1")"));
    EXPECT_GE(server->CurrentLoad().connections, idle.size());
}

TEST_F(ServerSockets, TwoWhoTakeAllConnectionsLockNobodyOut) {
    const size_t usual = SocketLoop::mostConnections;
    server->Run([](ServerWorld&) { SocketLoop::mostConnections = 20; });
    std::list<SocketPeer> crowd;
    for (int i = 0; i < 20; ++i)
        crowd.emplace_back(port, i % 2 == 0 ? "127.0.0.2" : "127.0.0.3");
    const SocketPeer caller(port);
    caller.Send("GET /servers HTTP/1.1\r\n\r\n");
    EXPECT_THAT(LoopbackListener::Receive(caller.socket), testing::HasSubstr(R"("Host":"127.0.0.1")"));
    server->Run([&](ServerWorld&) { SocketLoop::mostConnections = usual; });
}

TEST_F(ServerSockets, WhoAsksOnManyConnectionsHoldsUpNobodyElse) {
    std::list<SocketPeer> crowd;
    for (int i = 0; i < 20; ++i)
        crowd.emplace_back(port, "127.0.0.2");
    const SocketPeer other(port);
    ASSERT_TRUE(AwaitLoad({.connections = crowd.size() + 1}));
    // All ask for a new account while the server is busy, and accounts are numbered.
    auto login = [number = 0]() mutable {
        const std::string path = "/user/login", body = R"({"UserGuid":""})";
        Authorization guest{.Timestamp = ++number};
        guest.Hash = guest.SignatureOf(Authorization::ReadSalt(), path, body);
        return fmt::format("POST {} HTTP/1.1\r\nauthorization: {}\r\nContent-Length: {}\r\n\r\n{}", path,
                           Write(guest).Text(), body.size(), body);
    };
    server->Run([&](ServerWorld&) {
        for (const SocketPeer& each : crowd)
            each.Send(login());
        other.Send(login());
    });
    const auto numberOf = [](const SocketPeer& peer) {
        const std::string reply = LoopbackListener::Receive(peer.socket);
        return std::stoi(reply.substr(reply.find("\"Id\":") + 5));
    };
    EXPECT_LT(numberOf(other), numberOf(*std::next(crowd.begin())));
}

TEST_F(ServerSockets, APeerThatStopsReadingIsDroppedAndHoldsUpNobody) {
    const SocketPeer sender(*server, NewPlayer(), "den");
    SocketPeer reader(*server, NewPlayer(), "den");
    const SocketPeer deaf(*server, NewPlayer(), "den");
    for (int sent = 0; server->CurrentLoad().connections == 3; ++sent) {
        ASSERT_TRUE(IsRelayed(sender, reader, 100'000));
        ASSERT_LT(sent, 100);
    }
    EXPECT_TRUE(IsRelayed(sender, reader));
}

TEST_F(ServerSockets, APeerThatFloodsIsDropped) {
    const SocketPeer sender(*server, NewPlayer(), "den");
    SocketPeer reader(*server, NewPlayer(), "den");
    const std::string floods[] = {std::string(4000, '\xFF'), std::string(400, '\xFD'), std::string(100'000, 'A'),
                                  std::string(100'000, 'A') + '\xFF'};
    for (const std::string& flood : floods) {
        const SocketPeer flooder(*server, NewPlayer(), "other");
        for (int sent = 0; flooder.Send(flood); ++sent)
            ASSERT_LT(sent, 100'000);
        EXPECT_TRUE(AwaitLoad({.connections = 2, .rooms = 1}));
        EXPECT_TRUE(IsRelayed(sender, reader));
    }
}

TEST_F(ServerSockets, AThousandJoinsAndLeavesLeaveNothingBehind) {
    const Account player = NewPlayer();
    const auto heldAfter = [&](int visits) {
        for (int visit = 0; visit < visits; ++visit)
            SocketPeer(*server, player, std::to_string(visit));
        EXPECT_TRUE(AwaitLoad({}));
        return std::pair(CountIn("/proc/self/task"), CountIn("/proc/self/fd"));
    };
    const auto afterTen = heldAfter(10);
    EXPECT_EQ(heldAfter(1000), afterTen);
}
