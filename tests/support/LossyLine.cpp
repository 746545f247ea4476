/*
 * Takes the backend's place by putting its own port into Hosts::BackendPort, and passes requests
 * on to the port that was there before, until the destructor restores it.
 */
#include "support/LossyLine.h"

#include "net/servers/Hosts.h"
#include "support/SocketPeer.h"

namespace {

bool TakeOne(std::atomic<int>& left) {
    // Without the first test, each call would push the count further below zero.
    return left > 0 && left-- > 0;
}

} // namespace

LossyLine::LossyLine()
    : serverPort(Hosts::BackendPort), listener([this](const std::string& request) { return Carry(request); }) {
    Hosts::BackendPort = listener.Port();
}

LossyLine::~LossyLine() {
    Hosts::BackendPort = serverPort;
}

std::string LossyLine::Carry(const std::string& request) {
    if (TakeOne(requestsToLose))
        return {};
    if (doubles)
        Forward(request);
    const std::string reply = Forward(request);
    // Dropped only now, when the server has already acted on the request.
    return TakeOne(repliesToLose) ? "" : reply;
}

std::string LossyLine::Forward(const std::string& request) const {
    const SocketPeer peer(serverPort);
    peer.Send(request);
    std::string reply;
    for (std::string piece; !(piece = LoopbackListener::Receive(peer.socket)).empty();)
        reply += piece;
    return reply;
}
