#include "net/room/ConnectionQueries.h"

#include "net/room/NetClient.h"

#include <stdexcept>

namespace {

const SocketConnection* ConnectionOf(const NetClient* client, Protocol protocol) {
    if (!client)
        return nullptr;
    switch (protocol) {
    case Protocol::TCP:
        return client->Tcp.get();
    case Protocol::UDP:
        return client->Udp.get();
    }
    throw std::logic_error("this protocol is not implemented");
}

} // namespace

bool Extensions::IsConnected(const NetClient* client, Protocol protocol) {
    const SocketConnection* connection = ConnectionOf(client, protocol);
    return connection && connection->IsConnected;
}

bool Extensions::IsConnecting(const NetClient* client, Protocol protocol) {
    const SocketConnection* connection = ConnectionOf(client, protocol);
    return connection && connection->IsConnecting;
}

const PingData* Extensions::GetPing(const NetClient* client, Protocol protocol) {
    return GetPing(ConnectionOf(client, protocol));
}

const PingData* Extensions::GetPing(const SocketConnection* connection) {
    return connection && connection->Ping ? &*connection->Ping : nullptr;
}
