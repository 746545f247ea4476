/*
 * Asks a client's connection for its state and ping, checking each pointer on the way, so that a
 * null client or connection gives false or a null result.
 */
#include "net/room/ConnectionQueries.h"

#include "net/room/NetClient.h"
#include "net/transport/SocketConnection.h"

bool Extensions::IsConnected(const NetClient* client) {
    return client && client->Tcp && client->Tcp->IsConnected();
}

bool Extensions::IsConnecting(const NetClient* client) {
    return client && client->Tcp && client->Tcp->IsConnecting();
}

const PingData* Extensions::GetPing(const NetClient* client) {
    return client ? GetPing(client->Tcp.get()) : nullptr;
}

const PingData* Extensions::GetPing(const SocketConnection* connection) {
    return connection ? connection->Ping() : nullptr;
}
