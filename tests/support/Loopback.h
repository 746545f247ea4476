#pragma once

#include "engine/base/Descriptor.h"

#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/// A listening socket on a free port of this machine, for a test that plays the other end byte by byte.
class LoopbackListener {
public:
    LoopbackListener();

    int Port() const { return port; }
    /// Empty when nobody connects in time.
    Descriptor Accept(int milliseconds = 10'000) const;

    /// What has arrived, after waiting for at least one byte; empty when the connection has ended.
    static std::string Receive(const Descriptor& connection);
    static void Send(const Descriptor& connection, std::string_view data);

private:
    Descriptor socket;
    int port = 0;
};

/// Keeps ports that a server has just left, so that nobody else takes them before it comes back. It can listen on them
/// meanwhile; until then they refuse connections.
std::vector<Descriptor> HoldPorts(const std::vector<int>& ports);

/// Answers each HTTP request with exactly the bytes that the test gives for it, then closes the connection.
class ScriptedHttpServer {
public:
    /// The script runs on the server's thread and gets the whole request: line, headers and body.
    explicit ScriptedHttpServer(std::function<std::string(const std::string& request)> script);

    static std::string Reply(int status, std::string_view body, std::string_view headerLines = {});

    int Port() const { return listener.Port(); }
    std::string Url(std::string_view path) const;
    std::vector<std::string> Requests() const;

private:
    LoopbackListener listener;
    mutable std::mutex mutex;
    std::vector<std::string> requests;
    std::jthread worker;
};

/// Runs frames, a real millisecond apart, until the condition holds: other threads don't hurry with the game's clock.
bool RunUntilReally(const std::function<bool()>& condition);
