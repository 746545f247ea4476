#include "net/room/RPCHelper.h"

#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"

namespace {

constexpr std::string_view header = "RPC_";

template<class T>
const T* FindMember(const PackedMap& call, std::string_view key) {
    for (const PackedMember& member : call)
        if (const std::string* name = member.key.As<std::string>(); name && *name == key)
            return member.value.As<T>();
    return nullptr;
}

} // namespace

Message RPCHelper::CreateRPC(std::string name, Arguments arguments) {
    const Bytes call = Pack(PackedMap{{std::string("func"), std::move(name)},
                                      {std::string("parameters"), std::move(arguments)},
                                      {std::string("scene"), Scenes::ActiveName()}});
    Message message{ToBytes(header), Message::Type::RelayPacket};
    message.Data.insert(message.Data.end(), call.begin(), call.end());
    return message;
}

bool RPCHelper::Parse(const Message& message) const {
    if (!AsText(message.Data).starts_with(header))
        return false;
    const std::optional<PackedValue> value = Unpack(std::span(message.Data).subspan(header.size()));
    const PackedMap* call = value ? value->As<PackedMap>() : nullptr;
    const std::string* name = call ? FindMember<std::string>(*call, "func") : nullptr;
    const std::string* scene = call ? FindMember<std::string>(*call, "scene") : nullptr;
    if (!name || !scene) {
        Log::Error("A remote call names no function or no scene");
        return true;
    }
    if (*scene != Scenes::ActiveName()) {
        Log::Error(fmt::format("RPC current level is {}, should be {}", Scenes::ActiveName(), *scene));
        return false;
    }

    Log::Info("rpc: " + *name);
    const Arguments* arguments = FindMember<Arguments>(*call, "parameters");
    if (const auto found = hooks.find(*name); found != hooks.end()) {
        try {
            found->second.Raise(arguments ? *arguments : Arguments{});
        } catch (...) {
            Log::CaughtException("remote call " + *name);
        }
    }
    return true;
}
