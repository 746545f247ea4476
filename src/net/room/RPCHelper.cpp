#include "net/room/RPCHelper.h"

#include "engine/base/Log.h"
#include "engine/documents/Codes.h"
#include "engine/scene/Scenes.h"
#include "net/transport/NetUtils.h"

namespace {

constexpr std::string_view header = "RPC_";

template<class T>
const T* FindMember(const PackedMap& call, std::string_view key) {
    for (const PackedMember& member : call)
        if (const std::string* name = member.key.As<std::string>(); name && *name == key)
            return member.value.As<T>();
    return nullptr;
}

/// For the log.
Json CallToJson(const PackedValue& value) {
    const auto convert = []<class T>(const T& content) {
        Json json;
        if constexpr (std::same_as<T, PackedList>) {
            json = Json::List();
            for (const PackedValue& item : content)
                json.Append(CallToJson(item));
        } else if constexpr (std::same_as<T, PackedMap>) {
            for (const PackedMember& member : content)
                if (const std::string* key = member.key.As<std::string>())
                    json.Set(*key, CallToJson(member.value));
        } else if constexpr (std::same_as<T, Bytes>) {
            json = Codes::ToBase64(content);
        } else if constexpr (!std::same_as<T, std::monostate>) {
            json = content;
        }
        return json;
    };
    return std::visit(convert, value);
}

} // namespace

Message RPCHelper::CreateRPC(std::string name, Arguments arguments) {
    const Bytes call = Pack(PackedMap{{std::string("func"), std::move(name)},
                                      {std::string("parameters"), std::move(arguments)},
                                      {std::string("scene"), Scenes::ActiveName()}});
    return Message::Relay(NetUtils::Concat(std::array{ToBytes(header), call}));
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
    const auto found = hooks.find(*name);
    if (found == hooks.end())
        return true;
    const Arguments* arguments = FindMember<Arguments>(*call, "parameters");
    for (const Handler& handler : std::vector(found->second)) {
        try {
            handler.Raise(arguments ? *arguments : Arguments{});
        } catch (...) {
            Log::CaughtException("remote call " + *name);
            Log::Error(CallToJson(*value).Text());
        }
    }
    return true;
}

std::vector<RPCHelper::Handler>& RPCHelper::LiveHooks(const std::string& name) {
    std::erase_if(hooks[name], [](const Handler& handler) { return !handler.HasListeners(); });
    return hooks[name];
}
