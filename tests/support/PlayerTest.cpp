/*
 * Runs a local server beside the game and lets a test change both. The constructor starts the
 * server, and LogIn then starts the game against its port. Changes to accounts and game data go
 * through the server's Run, while PassTime moves two calendars together. Ports and date outlive a
 * stopped server, so that the next one can take its place.
 */
#include "support/PlayerTest.h"

#include "engine/time/Time.h"
#include "engine/transport/Net.h"
#include "localserver/store/Transaction.h"
#include "net/servers/ServerHelper.h"
#include "support/SteppedConnection.h"
#include "support/Tutorials.h"

#include <thread>

PlayerTest::PlayerTest(ProgramOptions options) : OnlineTest(std::move(options)) {
    StartServer();
}

void PlayerTest::StartServer() {
    const LocalServerOptions options{.dataFolder = ScratchFolder() + "/server",
                                     .port = port,
                                     .roomPorts = roomPorts,
                                     .isForDevelopers = serverHelpsDevelopers,
                                     .heldDate = serverDate};
    server.reset();
    // Between two servers, a passing connection of another test may have got one of the ports.
    for (int triesLeft = 500; !server; --triesLeft) {
        // One try and up to 500 more, 10 ms apart, so a port that stays taken fails the test after
        // about five seconds.
        try {
            server.emplace(options);
        } catch (const std::runtime_error&) {
            if (triesLeft == 0)
                throw;
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }
    // Let go only after the new server is up, which keeps the ports reserved through the tries
    // above.
    heldPorts.clear();
    port = server->Port();
    roomPorts = server->Ports();
}

void PlayerTest::StopServer() {
    // Has to be read before the reset, which takes the clock away with the server.
    if (server)
        serverDate = server->Clock().Now();
    server.reset();
    heldPorts = HoldPorts({port, roomPorts.game, roomPorts.matchmaking, roomPorts.chat});
}

void PlayerTest::FreezeServer() {
    Net::patience = {};
    // A promise can be fulfilled only once, so each freeze needs a new one.
    waking = {};
    std::promise<void> asleep;
    const std::future<void> isAsleep = asleep.get_future();
    // The task holds the server inside Run on another thread until WakeServer fulfils the promise.
    frozen = std::async(std::launch::async, [this, asleep = std::move(asleep), wake = waking.get_future()]() mutable {
        server->Run([&](ServerWorld&) {
            asleep.set_value();
            wake.wait();
        });
    });
    // Returns only when the server is really held, not merely about to be.
    isAsleep.wait();
}

void PlayerTest::WakeServer() {
    waking.set_value();
    // Waits until the server has left Run. It also makes the future invalid, by which
    // IsServerAwake tells that the freeze is over.
    frozen.get();
    Net::patience = Net::lockstepPatience;
}

void PlayerTest::LogIn(const PlayerChange& shape) {
    server->Run([&](ServerWorld& world) {
        // The rating is set before the test's own change, which may therefore replace it.
        world.newPlayer.SkillRating = world.Data().Rank.FtueEndRank;
        if (shape)
            shape(world.newPlayer);
    });
    StartGame(port);
    if (hasSeenTutorials)
        MarkTutorialsSeen();
    SteppedConnection::Install(0);
    ASSERT_TRUE(AwaitLogin());
    ASSERT_TRUE(RunUntilReally([] { return bool(ServerHelper::Instance()->BestServer()); }));
}

void PlayerTest::ChangePlayer(const PlayerChange& change) {
    // The id is captured here, before the server's function runs, so that function needn't touch
    // the game's user.
    server->Run([&, id = User::Me()->Id](ServerWorld& world) {
        world.Transact([&](Transaction& transaction) { change(transaction.Player(id)); });
    });
}

void PlayerTest::Refresh() {
    ASSERT_TRUE(Ask("/user/refresh")->IsSuccess());
}

void PlayerTest::PassTime(double seconds) {
    server->Clock().Advance(seconds);
    Time::SetUtcNow(Time::UtcNow().AddSeconds(seconds));
}

Account PlayerTest::StoredPlayer() {
    Account stored;
    ChangePlayer([&](const Account& player) { stored = player; });
    return stored;
}

void PlayerTest::ChangeGameData(const std::function<void(Json&)>& change) {
    server->Run([&](ServerWorld& world) {
        // The change is made to a copy, and the server gets the whole document at once when it is
        // done.
        Json document = world.DataDocument();
        change(document);
        world.SetData(std::move(document));
    });
}
