#pragma once

#include "support/Loopback.h"

#include <atomic>

/// Stands between the game and the backend for as long as it exists, and misbehaves as the test says.
class LossyLine {
public:
    LossyLine();
    ~LossyLine();

    /// So many of the next requests don't reach the server; so many after those do, but their replies are lost.
    std::atomic<int> requestsToLose = 0, repliesToLose = 0;
    /// Every request reaches the server twice.
    std::atomic<bool> doubles = false;

private:
    std::string Carry(const std::string& request);
    std::string Forward(const std::string& request) const;

    int serverPort;
    ScriptedHttpServer listener;
};
