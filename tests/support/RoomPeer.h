#pragma once

#include "localserver/ServerRules.h"
#include "support/FakeConnection.h"

#include <map>

/// A player at one of the server's ports, without a socket. It keeps a copy of its room as a client does.
class RoomPeer {
public:
    struct Member {
        Json data = Json::Object();
        bool isBot = false;
    };

    /// A new account; the record has its GUID.
    static Account NewPlayer(ServerWorld& world, int trophies = 100);
    static Json JoinCommand(const User& player, const std::string& room, Json roomData = Json::Object(),
                            Json clientData = Json::Object());

    RoomPeer(ServerRules& rules, ServicePort port) : session(rules.Accept(port, connection)) {}

    void SendBytes(std::string_view bytes) { session->Receive(bytes); }
    void Send(const Message& message) { SendBytes(AsText(message.Frame())); }
    void Send(const Json& command) { Send(Message::Command(command)); }
    /// Sets one key of a member's client data; null removes it.
    void Tell(MemberId member, const std::string& key, Json value);
    void SetRoomData(const Json& values);
    void Leave() { session.reset(); }

    /// Takes in what the server has sent.
    RoomPeer& Read();
    bool IsClosed() const { return connection.isClosed; }
    std::vector<MemberId> Bots() const;

    MemberId id = 0;
    MemberId masterId = 0;
    Json roomData = Json::Object();
    std::map<MemberId, Member> members;
    /// The last command that wasn't about the room.
    Json notice;
    /// Relays and pings.
    std::vector<Message> packets;

private:
    void Take(const Json& command);
    void TakeClient(const Json& client);

    FakeConnection connection;
    std::unique_ptr<Session> session;
};
