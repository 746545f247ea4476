#pragma once

#include "net/transport/Message.h"

class NetClient;
class SocketConnection;
struct PingData;

/// Questions about a connection that may not be there.
namespace Extensions {

// A missing client or connection is not connected and has no ping.
bool IsConnected(const NetClient* client, Protocol protocol = Protocol::TCP);
bool IsConnecting(const NetClient* client, Protocol protocol = Protocol::TCP);
const PingData* GetPing(const NetClient* client, Protocol protocol = Protocol::TCP);
const PingData* GetPing(const SocketConnection* connection);

} // namespace Extensions
