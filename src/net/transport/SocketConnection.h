#pragma once

#include "engine/base/Event.h"
#include "engine/time/DateTime.h"
#include "engine/time/Routine.h"
#include "net/transport/LockedQueue.h"
#include "net/transport/Message.h"
#include "net/transport/PingData.h"

/// One connection to a server, used once: it looks the host up, gathers the messages of a frame into one write, cuts
/// what arrives into messages, and measures the server's clock. A derived class moves the bytes, on any thread;
/// `SocketHelper` steps it, and all events are raised there, on the main thread.
class SocketConnection {
public:
    static constexpr std::size_t sendBufferSize = 32768;

    SocketConnection(std::string host, int port);
    SocketConnection(const SocketConnection&) = delete;
    virtual ~SocketConnection();

    /// It leaves with this frame's late pass. Throws when the frame's messages would pass `sendBufferSize`.
    void Send(const Message& message);
    /// What has not left yet is dropped. Before the host is found it ends without an event.
    void Disconnect();

    void Update();
    virtual void LateUpdate();
    void FixedUpdate();
    /// Raises what has been queued: the outcome of the connect, what was sent, what arrived, the end.
    void HandleEvents();

    bool IsConnected() const { return state == State::Connected; }
    bool IsConnecting() const { return state == State::Connecting; }
    /// It has ended and has told so.
    bool IsFinished() const;
    /// The link is slower than what is sent over it.
    virtual bool HasBacklog() const { return false; }
    /// Null until the first answer to a ping.
    const PingData* Ping() const { return ping.HasSamples() ? &ping : nullptr; }

    static inline Event<SocketConnection&> OnConnected;
    /// Unless it was the look-up that failed, `OnDisconnected` follows.
    static inline Event<SocketConnection&> OnConnectionFailed;
    static inline Event<SocketConnection&, DisconnectReason> OnDisconnected;
    static inline Event<SocketConnection&, const Message&> OnDataReceived;
    /// It was put into the send buffer. Pings are not told.
    static inline Event<SocketConnection&, const Message&> OnDataSent;

    /// The address, once it has been looked up.
    std::string Host;
    const int Port;

protected:
    virtual void Connect() = 0;
    virtual void SendData(Bytes data) = 0;
    /// From any thread, any number of times.
    virtual void Close() = 0;

    // What the transport reports, from any thread.
    void Connected();
    void ConnectionFailed();
    void DataReceived(std::span<const std::uint8_t> bytes);
    void Disconnected(DisconnectReason reason);

private:
    enum class State { LookingUp, Connecting, Connected, Ended };

    Routine LookUp();
    void AwaitAddress();
    void End(DisconnectReason reason, bool hasFailedToConnect);
    bool ReadPing(const Message& reply);
    void Flush();

    std::atomic<State> state = State::LookingUp;
    /// Makes one step of a change of the state and of queuing its event.
    mutable std::mutex stateLock;
    LockedQueue<bool> Connects;
    LockedQueue<DisconnectReason> Disconnects;
    LockedQueue<Message> Received;
    LockedQueue<Message> Sent;
    PingData ping;

    RoutineHandle lookup;
    DateTime lookupStart;
    Bytes receiveStream;
    Bytes sendBuffer;
};
