#pragma once

#include "localserver/rooms/JoinRequest.h"
#include "localserver/rooms/MessageSession.h"

using MemberId = uint32_t;

struct RoomMember {
    MemberId id = 0;
    Json data;
    /// A bot has neither.
    Connection* connection = nullptr;
    int playerId = 0;
    int trophies = 0;
    float botDifficulty = 0;

    bool IsBot() const { return connection == nullptr; }
};

/// The room protocol: members with their data, a master, and relays from each to all others. As it stands it is a chat
/// room. It knows connections only by their interface and time only by the world's clock.
class ServerRoom {
public:
    ServerRoom(ServerWorld& world, std::string name) : world(world), name(std::move(name)) {}
    virtual ~ServerRoom() = default;

    /// Nothing when the player was refused.
    std::optional<MemberId> Join(Connection& connection, const JoinRequest& request);
    // These three do nothing for one who is no member any more.
    void Leave(MemberId id);
    void Command(MemberId senderId, const Json& command);
    void Relay(MemberId senderId, const Message& message);

    bool HasPlayer(int playerId) const;
    /// Of the document that a command wants changed: the work grows with it, however short the command is.
    size_t SizeOfTarget(const Json& command) const;

    /// Does what the time or the members' data call for.
    virtual void Update() {}
    virtual bool IsOver() const { return PersonCount() == 0; }

protected:
    /// Makes a place for the player, or gives the reason why there is none.
    virtual std::optional<std::string_view> Admit(const JoinRequest&) { return std::nullopt; }
    /// The member has the room's state, and the others know of it.
    virtual void OnJoined(const RoomMember&) {}
    virtual void OnLeft(const RoomMember&) {}
    /// Any command but one with client data.
    virtual void OnRoomCommand(const RoomMember&, const Json&) {}
    virtual void OnRelay(const RoomMember& sender, const Message& message) { Broadcast(message, sender.id); }
    /// A client takes a word with the end of a chat for its removal from the race room.
    virtual void Dismiss(Connection& connection, std::string_view /*reason*/) const { connection.Close(); }

    const RoomMember* Find(MemberId id) const;
    /// The member itself, or a bot if the sender is the master; else null.
    const RoomMember* Controlled(const RoomMember& sender, MemberId id) const;
    int PersonCount() const;
    /// Its "User" gets the member's id.
    void AddBot(Json user, Json clientData = Json::Object());
    void Kick(MemberId id);
    /// Sets these members of the room data, removes those given as null, and tells everybody what has changed.
    void Publish(std::initializer_list<JsonMember> changes);
    void Broadcast(const Message& message, MemberId except = 0) const;

    ServerWorld& world;
    const std::string name;
    Json data = Json::Object();
    /// In the order of their arrival.
    std::vector<RoomMember> members;
    MemberId masterId = 0;

private:
    void Add(RoomMember member);
    void ChangeClientData(const RoomMember& sender, MemberId id, const Json& delta);
    Json Snapshot() const;

    MemberId nextId = 1;
};
