#pragma once

#include "localserver/ServerClock.h"
#include "localserver/WebService.h"

#include <memory>
#include <thread>

namespace httplib {
class Server;
}

/// The services that the game talks to, for one machine: they listen on the loopback address only, on threads of their
/// own, for as long as this exists.
class LocalServer {
public:
    static constexpr const char* address = "127.0.0.1";

    /// Port 0 takes a free one. Throws when the port or the data can't be had.
    LocalServer(const std::filesystem::path& dataFolder, int port);
    ~LocalServer();

    int Port() const { return port; }
    ServerClock& Clock() { return clock; }

private:
    ServerClock clock;
    WebService service;
    std::unique_ptr<httplib::Server> http;
    int port = 0;
    std::thread listener;
};
