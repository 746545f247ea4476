#pragma once

#include "localserver/sockets/Connection.h"

/// Keeps what a session of the server sends.
struct FakeConnection : Connection {
    void Send(std::string_view bytes) override {
        if (!isClosed)
            sent += bytes;
    }
    void Close() override { isClosed = true; }
    std::string OwnAddress() const override { return "192.0.2.1"; }
    std::string PeerAddress() const override { return OwnAddress(); }

    std::string sent;
    bool isClosed = false;
};
