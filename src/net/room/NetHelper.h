#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/time/Time.h"
#include "net/room/RPCHelper.h"
#include "net/transport/Message.h"

#include <memory>

class Player;

/// The base of every manager that owns a room. It cannot connect yet, so it behaves as one that has no connection:
/// messages are dropped, and the server's clock is the game's.
template<class T>
class NetHelper : public SingletonBehaviour<T> {
public:
    void Send(const Message&, Protocol = Protocol::TCP) {}
    void Disconnect(DisconnectReason) {}
    double ServerTimeTcp() const { return Time::Now(); }

    static inline Event<DisconnectReason> OnDisconnected;
    static inline Event<std::shared_ptr<Player>> OnPlayerLeft;
    static inline Event<std::shared_ptr<Player>> OnPlayerDataChanged;

    RPCHelper rpcHelper;
};
