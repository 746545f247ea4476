#include "support/PlayerTest.h"

#include "localserver/store/Transaction.h"
#include "net/servers/ServerHelper.h"

PlayerTest::PlayerTest(ProgramOptions options) : OnlineTest(std::move(options)) {
    StartServer();
}

void PlayerTest::StartServer() {
    server.emplace(LocalServerOptions{ScratchFolder() + "/server", port, 1, roomPorts});
    port = server->Port();
    roomPorts = server->Ports();
}

void PlayerTest::LogIn(const PlayerChange& shape) {
    server->Run([&](ServerWorld& world) {
        world.newPlayer.SkillRating = world.Data().Rank.FtueEndRank;
        if (shape)
            shape(world.newPlayer);
    });
    StartGame(port);
    ASSERT_TRUE(AwaitLogin());
    ASSERT_TRUE(RunUntilReally([] { return bool(ServerHelper::Instance()->BestServer()); }));
}

void PlayerTest::ChangePlayer(const PlayerChange& change) {
    server->Run([&, id = User::Me()->Id](ServerWorld& world) {
        world.Transact([&](Transaction& transaction) { change(transaction.Player(id)); });
    });
}

void PlayerTest::Refresh() {
    ASSERT_TRUE(Ask("/user/refresh")->IsSuccess());
}

Account PlayerTest::StoredPlayer() {
    Account stored;
    ChangePlayer([&](const Account& player) { stored = player; });
    return stored;
}

void PlayerTest::ChangeGameData(const std::function<void(Json&)>& change) {
    server->Run([&](ServerWorld& world) {
        Json document = world.DataDocument();
        change(document);
        world.SetData(std::move(document));
    });
}
