#pragma once

#include "localserver/RoomPorts.h"
#include "localserver/store/ServerClock.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>

class ServerWorld;

struct LocalServerOptions {
    std::filesystem::path dataFolder;
    /// Of the backend; 0 takes a free one.
    int port = 0;
    uint64_t seed = 1;
    RoomPorts roomPorts;
    /// Only this machine can reach the default.
    std::string address = "127.0.0.1";
    /// Gives chests and wins to whoever asks.
    bool isForDevelopers = false;
    /// For tests: the clock stands still at this date until it is moved.
    std::optional<DateTime> heldDate = {};
};

/// The services that the game talks to. They listen on one thread of their own, for as long as this exists.
class LocalServer {
public:
    struct Load {
        size_t connections = 0;
        size_t rooms = 0;
        size_t searches = 0;

        bool operator==(const Load&) const = default;
    };

    /// Throws when a port or the data can't be had.
    explicit LocalServer(const LocalServerOptions& options);
    ~LocalServer();

    int Port() const;
    RoomPorts Ports() const;
    ServerClock& Clock();
    /// Moves the clock on, and returns when all that has become due by it is done.
    void Advance(double seconds);
    /// Runs the work on the server's thread, and waits for it.
    void Run(const std::function<void(ServerWorld&)>& work);
    Load CurrentLoad();

private:
    struct Services;
    std::unique_ptr<Services> services;
};
