#include "net/servers/Hosts.h"
#include "net/servers/ServerHelper.h"
#include "net/transport/SocketHelper.h"
#include "support/OnlineTest.h"
#include "support/ScriptedConnection.h"

#include <sys/socket.h>

using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::Not, testing::StartsWith;

namespace {

using ServerList = OnlineTest;

constexpr std::string_view threeServers = R"([
    {"id": 1, "host": "127.0.0.1", "gamePort": 11},
    {"Id": 2, "Host": "127.0.0.1", "GamePort": 12, "IsMatchmakingServer": true, "MatchmakingPort": 21, "ChatPort": 22},
    {"Id": 3, "Host": "127.0.0.1", "GamePort": 13}])";

TEST_F(ServerList, MeasuresEachServerOnceAndPrefersTheFirstOfTheNearest) {
    const ScriptedHttpServer backend([](const std::string& request) {
        return ScriptedHttpServer::Reply(request.starts_with("GET /servers ") ? 200 : 500, threeServers);
    });
    StartGame(backend.Port());
    ScriptedConnection::Install();
    User::Me()->UserGuid = "SECRET";
    ServerHelper& list = *ServerHelper::Instance();
    const auto& open = SocketHelper::Instance()->AllConnections();
    const auto probeOf = [&](int port) {
        return std::static_pointer_cast<ScriptedConnection>(*std::ranges::find(open, port, &SocketConnection::Port));
    };
    ASSERT_TRUE(RunUntilReally([&] { return open.size() == 3 && open.back()->IsConnected(); }));
    EXPECT_EQ(std::pair(Hosts::MatchmakingPort, Hosts::ChatPort), std::pair(21, 22));
    EXPECT_FALSE(list.BestServer());

    probeOf(13)->HangUp();
    Frames(2);
    const std::vector<std::string> join = probeOf(13)->TakeSent();
    ASSERT_THAT(join, ElementsAre(StartsWith(R"({"Room":"ping-)")));
    EXPECT_THAT(join[0], Not(HasSubstr("ping-SECRET")));
    for (const auto& [port, roundTrip] : {std::pair{11, 0.16}, {13, 0.1}, {12, 0.1}})
        probeOf(port)->ReceivePing(0, roundTrip);
    Frames(2);
    EXPECT_EQ(list.BestServer()->Id, 2);

    list.Request();
    ASSERT_TRUE(RunUntilReally([&] { return log.contains("Found 0 new game servers"); }));
    EXPECT_TRUE(open.empty());
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("server monitor disconnect")));
}

TEST_F(ServerList, ProbesAServerAgainThatCouldNotBeReached) {
    const int port = LoopbackListener().Port();
    const std::vector<Descriptor> held = HoldPorts({port});
    const ScriptedHttpServer backend([port](const std::string&) {
        return ScriptedHttpServer::Reply(
            200, fmt::format(R"([{{"Host": "127.0.0.1", "GamePort": {}, "IsMatchmakingServer": true}}])", port));
    });
    StartGame(backend.Port());
    ASSERT_TRUE(RunUntilReally([this] { return log.contains("Tcp connection failed"); }));
    listen(held.front().Number(), 1);
    ServerHelper::Instance()->Request();
    EXPECT_TRUE(RunUntilReally([this] { return log.contains("Tcp connected"); }));
    TakeErrors();
}

} // namespace
