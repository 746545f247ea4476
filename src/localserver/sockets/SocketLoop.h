#pragma once

#include "localserver/sockets/Connection.h"

#include <chrono>
#include <functional>
#include <memory>

/// What a peer may do before it is dropped.
struct PeerLimits {
    std::chrono::milliseconds longestSilence;
    size_t mostUnreadBytes;
};

/// The server's one thread: it accepts, reads and writes on all ports without ever waiting for a peer, and so no
/// session and no rule needs a lock.
class SocketLoop {
public:
    /// Below the 1,024 descriptors that a process usually gets, so that the database never lacks one.
    static inline size_t mostConnections = 900;
    /// From one address, so that nobody can lock out all others.
    static inline std::ptrdiff_t mostConnectionsOfAPeer = 600;

    using SessionMaker = std::function<std::unique_ptr<Session>(Connection&)>;

    SocketLoop();
    ~SocketLoop();

    /// Before `Start`. Port 0 takes a free one; gives the port, or throws when it can't be had.
    int Listen(const std::string& address, int port, PeerLimits limits, SessionMaker makeSession);
    /// `tick` runs every few milliseconds from now on.
    void Start(std::function<void()> tick);

    /// From another thread: runs the work on the loop and waits for it. What it throws is thrown here.
    void Run(const std::function<void()>& work);
    /// On the loop.
    size_t ConnectionCount() const;

private:
    class State;
    std::unique_ptr<State> state;
};
