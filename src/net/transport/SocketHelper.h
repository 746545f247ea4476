#pragma once

#include "core/SingletonBehaviour.h"

#include <memory>

class SocketConnection;

/// Makes all connections and steps them on the main thread: it delivers their events first in each frame and lets what
/// was sent leave last. A listener that throws ends the pass; what is left comes in the next frame.
class SocketHelper : public SingletonBehaviour<SocketHelper> {
public:
    using Transport = Function<std::shared_ptr<SocketConnection>(std::string host, int port)>;

    SocketHelper();

    void OnFixedStep() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroy() override;

    std::shared_ptr<SocketConnection> CreateConnection(std::string host, int port);
    /// Those that have not ended, oldest first.
    const std::vector<std::shared_ptr<SocketConnection>>& AllConnections() const { return connections; }

    /// What connections are made of: TCP, unless a test wants one that keeps step with its clocks.
    Transport transport;

private:
    void StepAll(void (SocketConnection::*step)());

    std::vector<std::shared_ptr<SocketConnection>> connections;
};
