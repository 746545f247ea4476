#pragma once

#include "localserver/sockets/Connection.h"
#include "net/transport/Message.h"

class ServerWorld;

void SendMessage(Connection& connection, const Message& message);
/// Tells the peer that it is not wanted, and closes. The client has a text for the reason "RACE_ACTIVE".
void TurnAway(Connection& connection, std::string_view reason = {});

/// What the game, matchmaking and chat ports have in common: it cuts the stream into messages, answers pings, and
/// drops a peer that floods. A command that makes no sense is ignored.
class MessageSession : public Session {
public:
    static constexpr size_t largestFrame = 256 * 1024;
    static constexpr size_t mostBytesASecond = 1024 * 1024;
    static constexpr int mostMessagesASecond = 5000;
    static constexpr int mostCommandsASecond = 500;
    /// Each makes all other games in the room do something, such as show an explosion.
    static constexpr int mostCallsASecond = 200;

    void Receive(std::string_view bytes) final;

protected:
    MessageSession(Connection& connection, ServerWorld& world) : connection(connection), world(world) {}

    /// May throw a `JsonError`, before it has changed anything.
    virtual void OnCommand(const Json& command) = 0;
    virtual void OnRelay(const Message&) {}
    /// Counts work that the peer causes as bytes that it has sent. Throws when they have become too many.
    void Charge(size_t bytes);

    Connection& connection;
    ServerWorld& world;

private:
    void Count(const Message& message);
    void Handle(const Message& message);

    Bytes unfinished;
    double endOfSecond = 0;
    size_t bytesThisSecond = 0;
    int messagesThisSecond = 0;
    int commandsThisSecond = 0;
    int callsThisSecond = 0;
};
