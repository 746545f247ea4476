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
        LiveHooks(name).emplace_back().Add(owner, method);
    }
    template<class Owner, class Method>
    void UnHook(Owner* owner, Method method, const std::string& name) {
        for (Handler& handler : LiveHooks(name)) {
            handler.Remove(owner, method);
            if (!handler.HasListeners())
                return;
        }
    }

    /// True if the message was a call for the active scene, and so is used up.
    bool Parse(const Message& message) const;

private:
    /// An event of its own for each, so that one that throws doesn't stop the next.
    using Handler = Event<const Arguments&>;

    std::vector<Handler>& LiveHooks(const std::string& name);

    std::map<std::string, std::vector<Handler>> hooks;
};
