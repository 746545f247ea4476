#include "net/transport/SocketConnection.h"

#include "engine/program/Program.h"
#include "engine/time/Time.h"
#include "net/transport/MainThreadDispatcher.h"
#include "net/transport/MultiplayerHelper.h"
#include "net/transport/NetUtils.h"

#include <fmt/format.h>

namespace {

constexpr double lookupTimeout = 6;

/// A clock's reading in seconds that can be reckoned with.
bool IsClockReading(double seconds) {
    return std::abs(seconds) < 1e12;
}

void LogUndecoded(const Message& message) {
    MainThreadDispatcher::LogError(fmt::format("A frame is no Base64: {}", message.StringValue()));
    MainThreadDispatcher::LogError(fmt::format("Could not DecompressData: {}", fmt::join(message.Data, ",")));
}

} // namespace

SocketConnection::SocketConnection(std::string host, int port)
    : Host(std::move(host)), Port(port), lookupStart(Time::UtcNow()) {
    Log::Info(fmt::format("Start dns lookup: {} (port: {})", Host, Port));
    lookup = Program::Start(LookUp());
}

SocketConnection::~SocketConnection() {
    lookup.Stop();
}

Routine SocketConnection::LookUp() {
    Host = co_await NetUtils::GetIp(Host);
}

void SocketConnection::Send(const Message& message) {
    const std::size_t used = sendBuffer.size();
    message.AppendFrame(sendBuffer);
    if (sendBuffer.size() > sendBufferSize) {
        sendBuffer.resize(used);
        throw std::length_error(fmt::format("No room to send {} more bytes in this frame", message.Data.size()));
    }
    if (!message.IsPing())
        Sent.Enqueue(message);
}

void SocketConnection::Disconnect() {
    lookup.Stop();
    Disconnected(DisconnectReason::GRACEFUL);
}

void SocketConnection::Update() {
    if (state == State::LookingUp)
        AwaitAddress();
    HandleEvents();
}

void SocketConnection::AwaitAddress() {
    if (!lookup.Running()) {
        Log::Info(fmt::format("Tcp connecting to {}:{}", Host, Port));
        state = State::Connecting;
        Connect();
    } else if ((Time::UtcNow() - lookupStart).TotalSeconds() >= lookupTimeout) {
        Log::Error("dns lookup timeout");
        Disconnect();
        OnConnectionFailed.Raise(*this);
    }
}

void SocketConnection::LateUpdate() {
    if (ping.HasSamples())
        ping.AdvanceLateFrame();
    Flush();
}

void SocketConnection::FixedUpdate() {
    if (ping.HasSamples())
        ping.AdvanceFixedStep();
}

void SocketConnection::Flush() {
    if (!sendBuffer.empty())
        SendData(std::exchange(sendBuffer, {}));
}

void SocketConnection::HandleEvents() {
    // Counted first, and from the last kind back: whatever the transport adds meanwhile, no event overtakes one that
    // happened before it, and a flood can't hold the frame.
    const bool hasEnded = Disconnects.Count() > 0;
    std::size_t arrived = Received.Count();

    while (const std::optional<bool> succeeded = Connects.Dequeue()) {
        if (*succeeded)
            Log::Info(fmt::format("Tcp connected to {}:{}", Host, Port));
        else
            Log::Error(fmt::format("Tcp connection failed to {}:{}", Host, Port));
        (*succeeded ? OnConnected : OnConnectionFailed).Raise(*this);
    }
    while (const std::optional<Message> message = Sent.Dequeue())
        OnDataSent.Raise(*this, *message);
    for (; arrived > 0; --arrived)
        if (const std::optional<Message> message = Received.Dequeue())
            OnDataReceived.Raise(*this, *message);
    if (const std::optional<DisconnectReason> reason = hasEnded ? Disconnects.Dequeue() : std::nullopt) {
        Log::Info(fmt::format("Tcp disconnected from {}:{}", Host, Port));
        OnDisconnected.Raise(*this, *reason);
    }
}

bool SocketConnection::IsFinished() const {
    const std::lock_guard lock(stateLock);
    return state == State::Ended && Disconnects.Count() == 0;
}

void SocketConnection::Connected() {
    const std::lock_guard lock(stateLock);
    if (state != State::Connecting)
        return;
    state = State::Connected;
    Connects.Enqueue(true);
}

void SocketConnection::ConnectionFailed() {
    End(DisconnectReason::CONNECTION_FAILED, true);
}

void SocketConnection::Disconnected(DisconnectReason reason) {
    End(reason, false);
}

void SocketConnection::End(DisconnectReason reason, bool hasFailedToConnect) {
    Close();
    const std::lock_guard lock(stateLock);
    const State before = state.exchange(State::Ended);
    if (before != State::Connecting && before != State::Connected)
        return;
    if (hasFailedToConnect)
        Connects.Enqueue(false);
    Disconnects.Enqueue(reason);
}

void SocketConnection::DataReceived(std::span<const std::uint8_t> bytes) {
    std::vector<Message> messages = Message::GetMultiplayerPackets(receiveStream, bytes);
    if (!messages.empty() && !receiveStream.empty())
        MainThreadDispatcher::Log(fmt::format("Add {} bytes to overflow", receiveStream.size()));
    for (Message& message : messages) {
        if (message.IsCompressed)
            LogUndecoded(message);
        if (message.IsPing() && !ReadPing(message))
            MainThreadDispatcher::LogError("The answer to a ping holds no times");
        else
            Received.Enqueue(std::move(message));
    }
    if (receiveStream.size() > Message::maxFrameSize) {
        MainThreadDispatcher::LogError("The server sends a frame without an end");
        Disconnected(DisconnectReason::ERROR);
    }
}

bool SocketConnection::ReadPing(const Message& reply) {
    if (reply.IsCompressed || reply.Data.size() < 2 * sizeof(double))
        return false;
    int position = 0;
    const double sentAt = MultiplayerHelper::BufferReadDouble(reply.Data, position);
    const double serverTime = MultiplayerHelper::BufferReadDouble(reply.Data, position);
    if (!IsClockReading(sentAt) || !IsClockReading(serverTime))
        return false;
    const double latency = (NetUtils::TimestampSeconds() - sentAt) / 2;
    ping.Set(latency, serverTime + latency);
    return true;
}
