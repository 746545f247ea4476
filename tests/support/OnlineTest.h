#pragma once

#include "app/Game.h"
#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "support/EngineTest.h"
#include "support/Loopback.h"

/// A game that can be started again and again on the same stored settings, and a user's data folder of its own.
/// The backend's answers take exactly one frame; a test that holds one back first sets `Net::patience` to zero.
class OnlineTest : public EngineTest {
protected:
    explicit OnlineTest(ProgramOptions options = Unseen());
    ~OnlineTest() override;

    /// Ends what is running and starts the game anew, with the server at this port.
    void StartGame(int port);
    [[nodiscard]] static bool AwaitLogin();
    /// Sends a request, and gives it back after its last attempt.
    static std::shared_ptr<HttpRequest> Ask(std::string path, std::optional<std::string> body = {});

    /// Only from the start does a new player meet the first cup.
    Game::Entry entry = Game::Entry::Midway;
    /// How the game is told to reach the server.
    std::string host = "localhost";
    /// Everything that has been logged.
    std::string log;

private:
    Listener logListener;
};
