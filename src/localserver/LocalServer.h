#pragma once

#include "localserver/store/ServerClock.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>

class ServerWorld;

struct LocalServerOptions {
    std::filesystem::path dataFolder;
    /// Of the backend; 0 takes a free one.
    int port = 0;
    uint64_t seed = 1;
};

/// The services that the game talks to. They listen on the loopback address, on one thread of their own, for as long
/// as this exists.
class LocalServer {
public:
    static constexpr const char* address = "127.0.0.1";

    /// Throws when a port or the data can't be had.
    explicit LocalServer(const LocalServerOptions& options);
    ~LocalServer();

    int Port() const;
    ServerClock& Clock();
    /// Runs the work on the server's thread, and waits for it.
    void Run(const std::function<void(ServerWorld&)>& work);

private:
    struct Services;
    std::unique_ptr<Services> services;
};
