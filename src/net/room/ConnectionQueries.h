#pragma once

class NetClient;
class PingData;
class SocketConnection;

/// Questions about a connection that may not be there.
namespace Extensions {

// A missing client or connection is not connected and has no ping.
bool IsConnected(const NetClient* client);
bool IsConnecting(const NetClient* client);
const PingData* GetPing(const NetClient* client);
const PingData* GetPing(const SocketConnection* connection);

} // namespace Extensions
