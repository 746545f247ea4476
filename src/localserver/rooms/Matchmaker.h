#pragma once

#include "localserver/rooms/JoinRequest.h"
#include "localserver/rooms/MessageSession.h"

class GameRooms;
struct QueueRules;

/// Puts all who search in one queue at the same time into one race, whatever their trophies: they are a few friends,
/// who want to meet.
class Matchmaker {
public:
    /// A match is made when nobody has come for this long.
    static constexpr double secondsOfQuiet = 1.8;

    explicit Matchmaker(GameRooms& rooms) : rooms(rooms) {}

    /// Closes the connection when there is no such queue now, or the player has no life left in that party.
    void Add(Connection& connection, const JoinRequest& request);
    void Remove(const Connection& connection);
    void Update();
    size_t SearchCount() const { return searches.size(); }

    GameRooms& rooms;

private:
    struct Search {
        Connection* connection;
        std::string queue;
        Account account;
        double since;
    };

    using Group = std::vector<const Search*>;

    void MatchIfDue(const std::string& queue);
    bool IsDue(const Group& group, int seats) const;
    void Announce(const QueueRules& rules, const Group& group);

    /// The oldest first.
    std::vector<Search> searches;
};

/// One connection to the matchmaking port: one search.
class MatchmakingSession : public MessageSession {
public:
    MatchmakingSession(Connection& connection, Matchmaker& matchmaker);
    ~MatchmakingSession() override { matchmaker.Remove(connection); }

private:
    void OnCommand(const Json& command) override;

    Matchmaker& matchmaker;
    bool hasSearched = false;
};
