#pragma once

#include "net/transport/SocketConnection.h"

/// A connection without a socket, whose server is the test itself.
class ScriptedConnection final : public SocketConnection {
public:
    using SocketConnection::SocketConnection;

    /// Makes all connections of this kind from now on.
    static void Install();
    /// The one that was opened last and is still there.
    static std::shared_ptr<ScriptedConnection> Newest();

    /// Puts the game on the test track, in a running race of a room of three: the master 1, this device as 2, the
    /// bot 3. The server's clock is the game's.
    static std::shared_ptr<ScriptedConnection> EnterRace();

    // The game hears of these in its next frame.
    using SocketConnection::DataReceived;
    void Receive(const Message& message) { DataReceived(message.Frame()); }
    void ReceiveCommand(std::string_view text) { Receive({ToBytes(text), Message::Type::CommandPacket}); }
    /// Answers a ping that was sent `roundTrip` seconds ago.
    void ReceivePing(double serverTime, double roundTrip = 0);
    void HangUp() { Disconnected(DisconnectReason::SERVER_CLOSED); }

    /// The payloads of this type that have left since the last call; the others are forgotten.
    std::vector<std::string> TakeSent(Message::Type type = Message::Type::CommandPacket);
    bool HasBacklog() const override { return hasBacklog; }

    bool hasBacklog = false;
    /// New connections are refused.
    static inline bool isServerAway = false;

private:
    void Connect() override { isServerAway ? ConnectionFailed() : Connected(); }
    void SendData(Bytes data) override;
    void Close() override {}

    Bytes sent;
};
