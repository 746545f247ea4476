/*
 * Carries messages over a real socket but lets them arrive by game time. `SendData` only queues;
 * `LateUpdate` sends what is due, waits in `Exchange` for the server to deal with it, and queues
 * the answer for the way back. With a delay of 0, an answer reaches the game in the same
 * `LateUpdate`.
 */
#include "support/SteppedConnection.h"

#include "engine/time/Time.h"
#include "engine/transport/Net.h"
#include "net/transport/MultiplayerHelper.h"
#include "net/transport/SocketHelper.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace {

/// A server answers pings in turn, so the answer to this one tells that it has dealt with all before.
const Message marker(ToBytes("LOCKSTEP"), Message::Type::PingPacket);

} // namespace

void SteppedConnection::Install(double delay) {
    SocketHelper::Instance()->transport = [delay](std::string host, int port) {
        return std::make_shared<SteppedConnection>(std::move(host), port, delay);
    };
}

SteppedConnection::SteppedConnection(std::string host, int port, double delay)
    : SocketConnection(std::move(host), port), delay(delay) {}

void SteppedConnection::Connect() {
    const sockaddr_in target = Net::SocketAddress(Host, Port).value();
    const int on = 1;
    stream = Descriptor(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    setsockopt(stream.Number(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    if (connect(stream.Number(), reinterpret_cast<const sockaddr*>(&target), sizeof target) != 0)
        return ConnectionFailed();
    // The socket is connected already, but the game hears of it only after a simulated round trip.
    // Without a delay it hears at once.
    connectedAt = Time::RealNow() + 2 * delay;
    if (delay == 0)
        Connected();
}

void SteppedConnection::SendData(Bytes data) {
    outgoing.push_back({Time::RealNow() + delay, std::move(data)});
}

void SteppedConnection::LateUpdate() {
    SocketConnection::LateUpdate();
    if (IsConnecting() && Time::RealNow() >= connectedAt)
        Connected();
    if (!IsConnected())
        return;
    Bytes answer;
    // Runs in each frame, even with nothing due, since the marker also brings in what the server
    // has sent unasked.
    if (stream && !Exchange(TakeDue(outgoing), answer))
        Close();
    // Whatever came before a hang-up is still queued, and the disconnect below waits until the
    // last of it has been delivered.
    if (!answer.empty())
        incoming.push_back({Time::RealNow() + delay, std::move(answer)});
    DataReceived(TakeDue(incoming));
    if (!stream && incoming.empty())
        Disconnected(DisconnectReason::SERVER_CLOSED);
}

Bytes SteppedConnection::TakeDue(std::deque<Delayed>& line) {
    // Sums of frame times miss the exact value slightly; without this margin a message could come
    // a whole frame late.
    constexpr double rounding = 1e-6;
    Bytes due;
    // May stop at the first one not yet due, because the delay is constant and the queue is
    // therefore in order of time.
    for (; !line.empty() && line.front().due <= Time::RealNow() + rounding; line.pop_front())
        MultiplayerHelper::BufferAddBuffer(due, line.front().data);
    return due;
}

bool SteppedConnection::Exchange(Bytes data, Bytes& answer) const {
    marker.AppendFrame(data);
    send(stream.Number(), data.data(), data.size(), MSG_NOSIGNAL);
    Bytes unfinished;
    // Goes on after the marker while part of another message is pending, because `unfinished` is
    // local and the rest would be lost. Other messages are framed again into `answer`.
    for (bool isMarkerBack = false; !isMarkerBack || !unfinished.empty();) {
        std::uint8_t buffer[4096];
        const ssize_t count = recv(stream.Number(), buffer, sizeof buffer, 0);
        if (count <= 0)
            return false;
        for (const Message& message : Message::GetMultiplayerPackets(unfinished, std::span(buffer, count))) {
            if (message.IsPing() && message.StringValue().starts_with(marker.StringValue()))
                isMarkerBack = true;
            else
                message.AppendFrame(answer);
        }
    }
    return true;
}
