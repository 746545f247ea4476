#pragma once

#include "localserver/rooms/ServerRoom.h"

#include <map>
#include <memory>

/// The rooms behind one port, by name.
class RoomDirectory {
public:
    explicit RoomDirectory(ServerWorld& world) : world(world) {}
    virtual ~RoomDirectory() = default;

    /// The room that the request names, opened if it is new; null when there is none for this player.
    std::shared_ptr<ServerRoom> RoomFor(const JoinRequest& request);
    /// Ends the connection of a player for whom there is no room.
    virtual void Dismiss(Connection& connection) const { TurnAway(connection); }
    /// Lets time pass in all rooms, and removes those that are over.
    void Update();
    /// Ends all rooms without consequences for anybody.
    void Clear() { rooms.clear(); }
    size_t Count() const { return rooms.size(); }

    ServerWorld& world;

protected:
    virtual bool MayEnter(const JoinRequest& request) const = 0;
    virtual std::shared_ptr<ServerRoom> Open(const JoinRequest& first) = 0;

    std::map<std::string, std::shared_ptr<ServerRoom>> rooms;
};

/// One connection to the game or the chat port. It joins one room at most.
class RoomSession : public MessageSession {
public:
    RoomSession(Connection& connection, RoomDirectory& directory)
        : MessageSession(connection, directory.world), directory(directory) {}
    ~RoomSession() override;

private:
    void OnCommand(const Json& command) override;
    void OnRelay(const Message& message) override;
    void Join(const Json& command);

    RoomDirectory& directory;
    std::weak_ptr<ServerRoom> room;
    std::optional<MemberId> memberId;
    bool hasAskedToJoin = false;
};
