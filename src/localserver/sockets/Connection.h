#pragma once

#include <string>
#include <string_view>

/// The way to one peer. Neither call waits, and neither ends the session before it returns.
class Connection {
public:
    virtual ~Connection() = default;

    /// A peer that lets too much pile up unread is dropped.
    virtual void Send(std::string_view bytes) = 0;
    /// Nothing more is received; what has been sent still goes out.
    virtual void Close() = 0;
    /// This machine's address, as the peer reached it.
    virtual std::string OwnAddress() const = 0;
    /// The peer's, without its port.
    virtual std::string PeerAddress() const = 0;
};

/// What speaks a protocol over one connection. It is destroyed when the connection has ended.
class Session {
public:
    virtual ~Session() = default;

    /// The next bytes, cut anywhere. Throwing drops the peer.
    virtual void Receive(std::string_view bytes) = 0;
};
