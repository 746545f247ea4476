#include "net/servers/ProbedServer.h"

#include "engine/base/Log.h"
#include "engine/documents/Codes.h"
#include "net/room/ConnectionQueries.h"
#include "net/transport/PingData.h"

#include <algorithm>

void ProbedServer::StartPing() {
    NetClient::OnConnected.Add(this, &ProbedServer::OnConnected);
    NetClient::OnDataReceived.Add(this, &ProbedServer::OnDataReceived);
    NetClient::OnDisconnected.Add(this, &ProbedServer::OnDisconnected);
    // Not the player's GUID, which logs a player in: the names of rooms may be listed to others.
    netClient.Connect({Host, GamePort, "ping-" + Codes::NewUuid()});
}

void ProbedServer::Stop() {
    NetClient::OnConnected.Remove(this, &ProbedServer::OnConnected);
    NetClient::OnDataReceived.Remove(this, &ProbedServer::OnDataReceived);
    NetClient::OnDisconnected.Remove(this, &ProbedServer::OnDisconnected);
    netClient.Disconnect(DisconnectReason::GRACEFUL);
}

double ProbedServer::LowestLatency() const {
    return std::ranges::min(LatencyHistory);
}

void ProbedServer::OnConnected(NetClient& client) {
    if (&client == &netClient)
        netClient.SendPing();
}

void ProbedServer::OnDataReceived(NetClient& client, const Message& message) {
    if (&client != &netClient || !message.IsPing())
        return;
    LatencyHistory = Extensions::GetPing(&netClient)->LatencyHistory();
    Stop();
}

void ProbedServer::OnDisconnected(NetClient& client, DisconnectReason reason) {
    // Only the end of the program hangs up on a probe that isn't done.
    if (&client != &netClient || reason == DisconnectReason::GRACEFUL)
        return;
    Log::Error(Host + ": server monitor disconnect, re-connecting...");
    netClient.ConnectTcp(Host, GamePort);
}
