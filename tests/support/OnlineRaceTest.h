#pragma once

#include "support/PlayerTest.h"
#include "support/SecondPlayer.h"

/// A base that comes first, so that the second process is split off before the engine and the server begin.
struct WithSecondPlayer {
    SecondPlayer other;
};

/// A server, this game and, once it is asked in, a second one, whose clocks all move together, frame by frame, as fast
/// as the machine can. Computer drivers steer both players' karts; league races are one lap of the test track.
///
///     GoOnline(Players::Two);
///     EnterLeagueRace();
///     Await([&] { return other.Run([] { return RaceController::Instance()->HasStarted(); }).AsBool(); });
class OnlineRaceTest : protected WithSecondPlayer, public PlayerTest {
protected:
    enum class Players { One, Two };

    explicit OnlineRaceTest(ProgramOptions options = Unseen());
    void TearDown() override;

    /// Logs in and opens the menu. Messages take `delay` seconds to the server, and as long from it.
    void GoOnline(Players players, double delay = 0);
    /// All search, and wait until they stand on the grid. The second player is the room's master.
    void EnterLeagueRace();
    /// Without weapons, whose hits would make it chance who finishes, and where.
    void EnterPeacefulRace();

    /// Frames of all who play. `Frames` and `RunUntil` would leave the others' clocks behind.
    void Step(int frames = 1);
    /// Steps until the condition holds, and throws if it doesn't within so many game seconds.
    void Await(const Function<bool()>& condition, double seconds = 30);

    /// The second player first.
    template<class Work>
    void OnEachDevice(Work work) {
        if (other.IsPlaying())
            other.Run(work);
        work();
    }
    template<class Condition>
    void AwaitOnEachDevice(Condition holds, double seconds = 30) {
        Await([&] { return holds() && (!other.IsPlaying() || other.Run(holds).AsBool()); }, seconds);
    }
};
