#pragma once

#include "localserver/RoomPorts.h"
#include "localserver/rooms/RoomDirectory.h"

struct Match;

/// The game port: the matchmaker opens league rooms, and any other name opens a custom room.
class GameRooms : public RoomDirectory {
public:
    using RoomDirectory::RoomDirectory;

    void OpenFor(const Match& match);
    bool IsIn(const std::string& room, int playerId) const;
    /// This server as an entry of the server list, with its custom rooms.
    Json ServerEntry(const std::string& host) const;

    RoomPorts ports;

private:
    bool MayEnter(const JoinRequest& request) const override;
    std::shared_ptr<ServerRoom> Open(const JoinRequest& first) override;
};

/// The chat port: each race room has a chat, and each team.
class ChatRooms : public RoomDirectory {
public:
    ChatRooms(ServerWorld& world, const GameRooms& gameRooms) : RoomDirectory(world), gameRooms(gameRooms) {}

    void Dismiss(Connection& connection) const override { connection.Close(); }

private:
    bool MayEnter(const JoinRequest& request) const override;
    std::shared_ptr<ServerRoom> Open(const JoinRequest& first) override;

    const GameRooms& gameRooms;
};
