#pragma once

#include "engine/documents/Packed.h"
#include "net/transport/Message.h"

/// A call that asks the other members of a room to run a function, as it travels. Games make and run them by
/// `RPCHelper`; the server reads those that it has to judge.
struct RemoteCall {
    static bool IsIn(const Message& message);
    /// Nothing, with a line in the log, when it can't be read or names no function or no scene.
    static std::optional<RemoteCall> Read(const Message& message);
    PackedValue Packed() const;
    Message ToMessage() const;

    std::string function;
    PackedList parameters;
    /// Only members who are in it run the function.
    std::string scene;
};
