#pragma once

#include "engine/base/Descriptor.h"
#include "net/transport/SocketConnection.h"

#include <deque>

/// A real connection to a server that keeps step with the game's frames. At the end of each it waits until the server
/// has dealt with all that was sent, so that a message takes the same game time however busy the machine is.
class SteppedConnection final : public SocketConnection {
public:
    /// For all connections that this process makes from now on. `delay` is in game seconds, each way.
    static void Install(double delay);

    SteppedConnection(std::string host, int port, double delay);

    void LateUpdate() override;

private:
    struct Delayed {
        double due = 0;
        Bytes data;
    };

    void Connect() override;
    void SendData(Bytes data) override;
    void Close() override { stream = {}; }
    static Bytes TakeDue(std::deque<Delayed>& line);
    /// False when the server has hung up.
    bool Exchange(Bytes data, Bytes& answer) const;

    double delay;
    double connectedAt = 0;
    Descriptor stream;
    std::deque<Delayed> outgoing, incoming;
};
