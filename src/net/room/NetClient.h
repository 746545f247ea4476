#pragma once

#include "net/transport/SocketConnection.h"

#include <memory>

/// The client of one server's rooms. So far it only holds its connections; it doesn't speak the protocol yet.
class NetClient {
public:
    /// Each is empty until that transport is set up.
    std::unique_ptr<SocketConnection> Tcp, Udp;
};
