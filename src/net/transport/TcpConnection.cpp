#include "net/transport/TcpConnection.h"

#include "engine/base/OrderedMap.h"
#include "engine/time/Time.h"
#include "engine/transport/TcpSocket.h"
#include "net/transport/KartFrame.h"
#include "net/transport/MainThreadDispatcher.h"
#include "net/transport/MultiplayerHelper.h"

/// Hands the completions of the engine's socket, which come on its own thread, to the connection.
class TcpConnection::Socket final : public TcpSocket {
public:
    explicit Socket(TcpConnection& connection) : connection(connection) {}
    ~Socket() override { Close(); }

private:
    void OnConnected(SocketError error) override {
        if (error) {
            MainThreadDispatcher::LogException(error.text);
            connection.ConnectionFailed();
            return;
        }
        connection.Connected();
        Read();
    }

    void OnRead(Bytes data, SocketError error) override {
        if (error) {
            Fail(error);
            return;
        }
        connection.DataReceived(data);
        Read();
    }

    void OnWritten(SocketError error) override {
        if (error)
            Fail(error);
        connection.IsSending = false;
    }

    void Fail(const SocketError& error) {
        const bool isClosed = error.kind == SocketError::Kind::ClosedByPeer;
        if (!isClosed)
            MainThreadDispatcher::LogException(error.text);
        connection.Disconnected(isClosed ? DisconnectReason::SERVER_CLOSED : DisconnectReason::ERROR);
    }

    TcpConnection& connection;
};

TcpConnection::TcpConnection(std::string host, int port)
    : SocketConnection(std::move(host), port), socket(std::make_unique<Socket>(*this)) {}

// Its thread reaches the socket through this connection, so it must have ended before any member goes.
TcpConnection::~TcpConnection() {
    socket->Close();
}

void TcpConnection::Connect() {
    try {
        socket->Connect(Host, Port);
    } catch (const std::system_error& error) {
        Log::Error(error.what());
        ConnectionFailed();
    }
}

void TcpConnection::Close() {
    socket->Close();
}

void TcpConnection::LateUpdate() {
    SocketConnection::LateUpdate();
    if (!IsConnected())
        return;
    if (!IsSending && !MessageQueue.empty())
        StartWrite();
    SampleQueueSize();
}

void TcpConnection::StartWrite() {
    IsSending = true;
    socket->Write(MessageQueue.size() == 1 ? std::move(MessageQueue.front()) : Merge(MessageQueue));
    MessageQueue.clear();
}

void TcpConnection::SampleQueueSize() {
    samplingTimer += Time::Delta();
    if (samplingTimer < 1)
        return;
    samplingTimer = 0;
    SendQueueSizeHistory.push_back(static_cast<int>(QueueSize()));
}

std::size_t TcpConnection::GetQueueByteSize() const {
    std::size_t size = 0;
    for (const Bytes& write : MessageQueue)
        size += write.size();
    return size;
}

Bytes TcpConnection::Merge(std::span<const Bytes> writes) {
    Bytes merged, unfinished;
    OrderedMap<std::uint32_t, Bytes> kartFrames;
    std::size_t others = 0, states = 0;
    for (const Bytes& write : writes) {
        for (const Message& message : Message::GetMultiplayerPackets(unfinished, write)) {
            if (message.IsRelay() && message.StringValue().ends_with(kartFrameMarker)) {
                int position = 0;
                kartFrames[MultiplayerHelper::BufferReadUInt(message.Data, position)] = message.Frame();
                ++states;
            } else {
                message.AppendFrame(merged);
                ++others;
            }
        }
    }
    for (const auto& [owner, frame] : kartFrames)
        MultiplayerHelper::BufferAddBuffer(merged, frame);
    Log::Info(fmt::format("Combined {} packets into one, total bytes: {}, queue size: 0, skipped messages: {}",
                          others + kartFrames.size(), merged.size(), states - kartFrames.size()));
    return merged;
}
