#pragma once

#include "engine/base/Bytes.h"
#include "engine/base/Descriptor.h"
#include "engine/transport/Net.h"

#include <deque>
#include <mutex>
#include <string>
#include <thread>

struct SocketError {
    enum class Kind { None, ConnectFailed, ClosedByPeer, Other };

    Kind kind = Kind::None;
    std::string text;

    explicit operator bool() const { return kind != Kind::None; }
};

/// One TCP connection without delay. `Connect`, `Read` and `Write` return at once, and each ends in its callback on
/// the socket's own thread. They may be called from any thread, from the callbacks, and before the connection stands.
///
/// A derived class calls `Close` in its destructor, and is not destroyed from one of its own callbacks.
class TcpSocket {
public:
    static constexpr int bufferSize = 32768;

    TcpSocket();
    virtual ~TcpSocket();

    /// Once for a socket: a new connection takes a new one.
    void Connect(Address address, int port);
    /// Asks for the next bytes that arrive, `bufferSize` at most.
    void Read();
    /// Writes go out one at a time, in order.
    void Write(Bytes data);
    /// Silent: what is under way ends without its callback. Outside a callback it waits for the one that is running,
    /// so the caller must hold no lock that a callback takes.
    void Close();

protected:
    virtual void OnConnected(SocketError error) = 0;
    virtual void OnRead(Bytes data, SocketError error) = 0;
    virtual void OnWritten(SocketError error) = 0;

private:
    void Run(const Address& address, int port);
    SocketError Open(Descriptor& stream, const Address& address, int port);
    short Await(const Descriptor& stream, short events);
    short WantedEvents();
    void Receive(const Descriptor& stream);
    void Send(const Descriptor& stream);
    void Wake();
    bool IsClosed();

    Descriptor wakeUp;
    std::mutex mutex;
    std::thread worker;
    std::deque<Bytes> writes;
    bool isReadWanted = false;
    bool isClosed = false;
};
