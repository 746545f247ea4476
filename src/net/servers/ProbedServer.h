#pragma once

#include "net/room/NetClient.h"
#include "net/servers/GameServer.h"

/// A listed server with the probe that measures its latency once. A probe that can't connect is not tried again.
class ProbedServer : public GameServer, public Linked {
public:
    explicit ProbedServer(GameServer listed) : GameServer(std::move(listed)) {}

    void StartPing();
    void Stop();
    bool IsDone() const { return !LatencyHistory.empty(); }
    /// In seconds. It must be done.
    double LowestLatency() const;

    std::vector<double> LatencyHistory;

private:
    void OnConnected(NetClient& client);
    void OnDataReceived(NetClient& client, const Message& message);
    void OnDisconnected(NetClient& client, DisconnectReason reason);

    NetClient netClient;
};
