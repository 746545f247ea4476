/*
 * Keeps the game's stored settings in a scratch folder, gathers log messages and restarts the
 * whole program for a server's port. A test calls StartGame, waits with AwaitLogin and can then
 * send requests with Ask. The test host and the network patience are global, so the destructor
 * resets both for whatever runs next.
 */
#include "support/OnlineTest.h"

#include "app/Game.h"
#include "backend/config/ABTestManager.h"
#include "economy/offers/OfferController.h"
#include "engine/time/Time.h"
#include "engine/transport/Net.h"
#include "net/servers/Hosts.h"

OnlineTest::OnlineTest(ProgramOptions options) : EngineTest(std::move(options)) {
    setenv("XDG_DATA_HOME", ScratchFolder().c_str(), true);
    Net::patience = Net::lockstepPatience;
    logListener = Log::received.Add(this, [this](const LogEntry& entry) { log += entry.message + '\n'; });
}

OnlineTest::~OnlineTest() {
    Log::received.Remove(logListener);
    Hosts::testHost.clear();
    Net::patience = {};
}

void OnlineTest::StartGame(int port) {
    ProgramOptions options = Program::Options();
    options.dataFolder = ScratchFolder() + "/player";
    // Read before the program ends and set again after it begins, so the game's calendar goes on
    // across the restart.
    const DateTime now = Time::UtcNow();
    Program::End();
    ASSERT_TRUE(Program::Begin(options));
    Time::SetUtcNow(now);
    Hosts::testHost = host;
    Hosts::BackendPort = port;
    Game::Begin(entry);
    // Its request would come in between those that a test counts or scripts.
    ABTestManager::Instance()->initializationDelay = std::numeric_limits<float>::infinity();
    // They would cover what a test presses.
    OfferController::Instance()->secondsToSettle = std::numeric_limits<float>::infinity();
}

bool OnlineTest::AwaitLogin() {
    return RunUntilReally(Backend::HasLoggedIn);
}

std::shared_ptr<HttpRequest> OnlineTest::Ask(std::string path, std::optional<std::string> body) {
    std::shared_ptr<HttpRequest> last;
    const auto keepLast = [&](HttpRequest& request) {
        // An attempt that will be resent is passed over, so the wait below goes on until the final
        // one, whether it succeeded or failed.
        if (!request.IsResendPending)
            last = request.shared_from_this();
    };
    Backend::Instance()->Request(std::move(path), keepLast, std::move(body));
    EXPECT_TRUE(RunUntilReally([&] { return last != nullptr; }));
    return last;
}
