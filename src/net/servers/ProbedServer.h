#pragma once

#include "net/room/NetClient.h"
#include "net/servers/GameServer.h"
#include "net/transport/SocketConnection.h"

/// A listed server with the probe that measures its latency once. One that can't connect is listed anew with the next
/// reply.
class ProbedServer : public GameServer, public Linked {
public:
    explicit ProbedServer(GameServer listed) : GameServer(std::move(listed)) {}

    void StartPing();
    void Stop();
    bool IsDone() const { return !LatencyHistory.empty(); }
    bool HasFailed() const { return !IsDone() && (!netClient.Tcp || netClient.Tcp->IsFinished()); }
    /// In seconds. It must be done.
    double LowestLatency() const;

    std::vector<double> LatencyHistory;

private:
    void OnConnected(NetClient& client);
    void OnDataReceived(NetClient& client, const Message& message);
    void OnDisconnected(NetClient& client, DisconnectReason reason);

    NetClient netClient;
};
