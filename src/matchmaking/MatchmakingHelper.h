#pragma once

#include "matchmaking/MatchmakingResult.h"
#include "net/room/NetHelper.h"

/// Looks for a match: it joins a queue on the matchmaking server, hands the match to its listeners, and then watches
/// the race's room until the track can be loaded.
class MatchmakingHelper : public NetHelper<MatchmakingHelper> {
public:
    static constexpr std::string_view rankedQueue = "Ranked";

    void OnAwake() override;
    void OnFrame() override;
    void OnPause(bool paused) override;

    /// `rankedQueue`, or the id of the running party.
    const std::string& Queue() const { return queue; }
    void SetQueue(std::string name);
    void EnsureQueue();
    /// Begins a search. Throws if no queue is set.
    void Connect();
    /// Forgets the match, and gives the player the own kart back.
    void Cancel();

    bool IsMatchFound() const { return latestResult && latestResult->Game.MatchFound; }
    /// Everybody who was matched is in the room, or has had time enough.
    bool AllPlayersJoined() const;
    bool AllPlayersConnectedAndReady() const;

    /// The race's room came from here.
    static bool IsMatchmaking();
    /// Trophies, chests and season tokens are at stake.
    static bool IsRankedGame();
    /// Those who are still missing in the room are no longer waited for.
    static bool HasTimelimitReached();

    static inline Event<> OnJoinedMatchmaking;
    static inline Event<const MatchmakingResult&> OnMatchFound;
    /// Once a match: its track can be loaded.
    static inline Event<const MatchmakingResult&> OnAllPlayersJoined;

    /// Until the race is announced or the search given up.
    std::optional<MatchmakingResult> latestResult;
    /// Of the last match.
    std::string MatchmakingRoom;

private:
    using NetHelper::Connect;

    void ThisConnected() override;
    void ThisDataReceived(const Message& message) override;
    void ThisConnectionFailed() override;
    void ThisDisconnected(DisconnectReason reason) override;
    void SwitchToPartyKart() const;
    const char* FindObstacle() const;

    std::string queue;
    DateTime connectTime;
};
