#include "net/room/RPCHelper.h"

#include "engine/base/Log.h"
#include "engine/documents/Codes.h"
#include "engine/scene/Scenes.h"
#include "net/room/RemoteCall.h"

namespace {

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
    return RemoteCall{std::move(name), std::move(arguments), Scenes::ActiveName()}.ToMessage();
}

bool RPCHelper::Parse(const Message& message) const {
    if (!RemoteCall::IsIn(message))
        return false;
    const std::optional<RemoteCall> call = RemoteCall::Read(message);
    if (!call)
        return true;
    if (call->scene != Scenes::ActiveName()) {
        Log::Error(fmt::format("RPC current level is {}, should be {}", Scenes::ActiveName(), call->scene));
        return false;
    }

    Log::Info("rpc: " + call->function);
    const auto found = hooks.find(call->function);
    if (found == hooks.end())
        return true;
    for (const Handler& handler : std::vector(found->second)) {
        try {
            handler.Raise(call->parameters);
        } catch (...) {
            Log::CaughtException("remote call " + call->function);
            Log::Error(CallToJson(call->Packed()).Text());
        }
    }
    return true;
}

std::vector<RPCHelper::Handler>& RPCHelper::LiveHooks(const std::string& name) {
    std::erase_if(hooks[name], [](const Handler& handler) { return !handler.HasListeners(); });
    return hooks[name];
}
