#pragma once

#include "engine/base/Descriptor.h"
#include "net/transport/Message.h"

class LocalServer;
class User;

/// A peer of the local server on a real socket, for what only sockets can show.
class SocketPeer {
public:
    explicit SocketPeer(int port, const char* ownAddress = "127.0.0.1");
    /// Joins that room on the game port, and waits until it is in.
    SocketPeer(LocalServer& server, const User& player, const std::string& room);

    /// False once the server has dropped it.
    bool Send(std::string_view bytes) const;
    bool Send(const Message& message) const { return Send(AsText(message.Frame())); }
    /// Waits for bytes, and gives the messages that they complete. Throws when none come.
    std::vector<Message> Receive();
    Message Await(Message::Type type);

    Descriptor socket;
    uint32_t id = 0;

private:
    Bytes unfinished;
};
