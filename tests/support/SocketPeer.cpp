/*
 * Talks to the local server over a blocking TCP socket, with the game's own message framing. The
 * second constructor connects through the first, then joins a room and learns its id; `Await`
 * builds on `Receive`, which keeps a partly received message in `unfinished` for the next call.
 */
#include "support/SocketPeer.h"

#include "engine/transport/Net.h"
#include "localserver/LocalServer.h"
#include "support/Loopback.h"
#include "support/RoomPeer.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

SocketPeer::SocketPeer(int port, const char* ownAddress) : socket(::socket(AF_INET, SOCK_STREAM, 0)) {
    const int on = 1;
    const timeval patience{.tv_sec = 20};
    setsockopt(socket.Number(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    // Ends a wait after 20 seconds, so that a silent server fails the test instead of hanging it.
    setsockopt(socket.Number(), SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    const sockaddr_in own = *Net::SocketAddress(ownAddress, 0), address = *Net::SocketAddress("127.0.0.1", port);
    // Done before connecting, so that the server sees this address as the sender. Port 0 lets the
    // system choose one.
    bind(socket.Number(), reinterpret_cast<const sockaddr*>(&own), sizeof own);
    if (connect(socket.Number(), reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
        throw std::runtime_error("the server can't be reached");
}

SocketPeer::SocketPeer(LocalServer& server, const User& player, const std::string& room)
    : SocketPeer(server.Ports().game) {
    Send(Message::Command(RoomPeer::JoinCommand(player, room, Json::Object({{"max_players", 8}}))));
    id = (*Await(Message::Type::CommandPacket).Json())["ClientID"].As<uint32_t>();
}

bool SocketPeer::Send(std::string_view bytes) const {
    return send(socket.Number(), bytes.data(), bytes.size(), MSG_NOSIGNAL) == std::ssize(bytes);
}

std::vector<Message> SocketPeer::Receive() {
    const std::string bytes = LoopbackListener::Receive(socket);
    if (bytes.empty())
        throw std::runtime_error("nothing came from the server");
    return Message::GetMultiplayerPackets(unfinished, ToBytes(bytes));
}

// Messages ahead of the wanted one are dropped, and so are those that came in the same batch after
// it. Use `Receive` where they matter.
Message SocketPeer::Await(Message::Type type) {
    while (true)
        for (Message& message : Receive())
            if (message.MessageType == type)
                return std::move(message);
}
