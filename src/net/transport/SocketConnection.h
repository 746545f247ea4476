#pragma once

#include <optional>
#include <vector>

/// What the pings of one connection have told about its latency and the server's clock.
struct PingData {
    std::vector<int> LatencyHistory;
    int Latency = 0;
    int RealLatency = 0;
    double ServerTime = 0;
};

/// One connection to a server. So far only its state is here, which others ask for; it can't connect yet.
class SocketConnection {
public:
    bool IsConnected = false;
    bool IsConnecting = false;
    /// From the first answer to a ping on.
    std::optional<PingData> Ping;
};
