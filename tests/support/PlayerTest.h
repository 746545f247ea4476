#pragma once

#include "localserver/LocalServer.h"
#include "localserver/store/Account.h"
#include "support/Goods.h"
#include "support/Loopback.h"
#include "support/OnlineTest.h"

#include <future>

/// A server, and a game that logs in to it with a player of the test's choosing. The server's clock stands still
/// until the test moves it, and what is sent to a room takes one frame.
///
///     LogIn([](Account& player) { player.SkillRating = 900; GiveChest(player, "raceChestSmall"); });
///     PassTime(3600);
class PlayerTest : public OnlineTest {
protected:
    using PlayerChange = std::function<void(Account&)>;

    explicit PlayerTest(ProgramOptions options = Unseen());

    /// Starts the game and waits for its first login and its probe of the game port. Before `shape`, the player has
    /// just left the first cup behind.
    void LogIn(const PlayerChange& shape = {});
    /// Changes the logged-in player on the server. The game learns of it with its next request, or by `Refresh`.
    void ChangePlayer(const PlayerChange& change);
    static void Refresh();
    /// Moves the calendars of the server and of the game, without a frame.
    void PassTime(double seconds);
    /// The logged-in player, as the server has them.
    Account StoredPlayer();
    /// Changes the document that the server serves and goes by.
    void ChangeGameData(const std::function<void(Json&)>& change);

    void StopServer();
    /// Again, on the same ports and data.
    void StartServer();
    /// It takes whatever comes, and answers once it wakes. Its clock can't be moved meanwhile.
    void FreezeServer();
    void WakeServer();
    bool IsServerAwake() const { return server && !frozen.valid(); }

    std::optional<LocalServer> server;
    int port = 0;
    /// Otherwise the menu's tutorials come as the player reaches them.
    bool hasSeenTutorials = true;
    RoomPorts roomPorts;
    /// It does from its next start on.
    bool serverHelpsDevelopers = false;
    /// Where its calendar goes on at its next start.
    DateTime serverDate = FirstDay();

private:
    /// The server's, while it is stopped.
    std::vector<Descriptor> heldPorts;
    std::future<void> frozen;
    std::promise<void> waking;
};
