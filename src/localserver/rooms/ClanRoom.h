#pragma once

#include "localserver/clans/ClanHistory.h"
#include "localserver/rooms/ServerRoom.h"

#include <map>

class GameRooms;
class Transaction;

/// A team's chat. Members talk there, and tell each other that the team's record or a part request has changed: the
/// room then sends on what is stored, whatever they have sent.
class ClanRoom : public ServerRoom {
public:
    static constexpr int mostRelaysASecond = 5;
    /// After a pause. Whoever comes back sends all that has waited for the connection.
    static constexpr int mostRelaysAtOnce = 20;
    static constexpr size_t longestLine = 2048;
    static constexpr double minutesInviteStands = 10;
    /// So long a removed member still hears that they were removed, and who leaves can say so.
    static constexpr double secondsOfFarewell = 3;

    /// Of the team whose chat has this name; nothing for another room's name.
    static std::optional<int> ClanIn(std::string_view roomName);

    ClanRoom(ServerWorld& world, std::string name, int clan, const GameRooms& gameRooms)
        : ServerRoom(world, std::move(name)), clan(clan), gameRooms(gameRooms) {}

    void Update() override;

private:
    struct Allowance {
        double relays = mostRelaysAtOnce;
        double countedAt = 0;
    };

    void OnJoined(const RoomMember& member) override;
    void OnLeft(const RoomMember& member) override;
    void OnRelay(const RoomMember& sender, const Message& message) override;

    bool MaySendMore(MemberId sender);
    void SendOnLine(const RoomMember& sender, const Json& line);
    void SendOnRecord(const RoomMember& sender);
    void SendOnRequest(const RoomMember& sender, const Json& request);
    void SendOnRaceInvite(const RoomMember& sender, const Json& invite);
    /// Once a second, since races on the same thread must not wait for the disk.
    void SaveHistory();
    /// To the others who are in the team now, and to whoever comes later.
    void Tell(const RoomMember& sender, const std::string& text, DateTime expires = {INT64_MAX});
    void SendToTeam(const RoomMember& sender, const Message& message) const;
    bool IsInClan(const RoomMember& member) const;

    const int clan;
    const GameRooms& gameRooms;
    std::map<MemberId, Allowance> allowances;
    /// Since when they aren't in the team any more.
    std::map<MemberId, double> leavers;
    std::vector<ClanHistory::Entry> unsaved;
    double nextCheck = 0;
};
