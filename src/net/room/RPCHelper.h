#pragma once

#include "engine/base/Event.h"
#include "engine/documents/Packed.h"
#include "net/transport/Message.h"

#include <map>

/// Builds calls that ask the other members of a room to run a named function, and hands those that arrive to whoever
/// has hooked that name. Their arguments come from other devices: handlers check their number and types.
class RPCHelper {
public:
    using Arguments = PackedList;

    /// It is run only by members who are in the scene that is active now.
    static Message CreateRPC(std::string name, Arguments arguments);

    /// The hook ends with `owner`.
    template<class Owner, class Method>
    void Hook(Owner* owner, Method method, const std::string& name) {
        hooks[name].Add(owner, method);
    }
    template<class Owner, class Method>
    void UnHook(Owner* owner, Method method, const std::string& name) {
        hooks[name].Remove(owner, method);
    }

    /// True if the message was a call for the active scene, and so is used up.
    bool Parse(const Message& message) const;

private:
    std::map<std::string, Event<const Arguments&>> hooks;
};
