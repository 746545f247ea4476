#pragma once

#include "net/transport/SocketConnection.h"

/// A connection over TCP, with one write under way at a time. Writes that had to wait are merged, and of a kart's
/// states in them only the newest is kept, so that a slow link doesn't fall ever further behind.
class TcpConnection : public SocketConnection {
public:
    TcpConnection(std::string host, int port);
    ~TcpConnection() override;

    void LateUpdate() override;
    bool HasBacklog() const override { return !MessageQueue.empty(); }
    /// How many writes wait.
    std::size_t QueueSize() const { return MessageQueue.size(); }
    std::size_t GetQueueByteSize() const;

    /// The frames of all writes in order, but for kart states: each owner's newest comes at the end.
    static Bytes Merge(std::span<const Bytes> writes);

    /// The `QueueSize` of each second.
    std::vector<int> SendQueueSizeHistory;

private:
    class Socket;

    void Connect() override;
    void SendData(Bytes data) override { MessageQueue.push_back(std::move(data)); }
    void Close() override;
    void StartWrite();
    void SampleQueueSize();

    std::vector<Bytes> MessageQueue;
    std::atomic<bool> IsSending = false;
    float samplingTimer = 0;
    std::unique_ptr<Socket> socket;
};
