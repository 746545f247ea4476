#include "net/room/RemoteCall.h"

#include "engine/base/Log.h"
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

} // namespace

bool RemoteCall::IsIn(const Message& message) {
    return message.StringValue().starts_with(header);
}

std::optional<RemoteCall> RemoteCall::Read(const Message& message) {
    const std::optional<PackedValue> value = Unpack(std::span(message.Data).subspan(header.size()));
    const PackedMap* call = value ? value->As<PackedMap>() : nullptr;
    const std::string* function = call ? FindMember<std::string>(*call, "func") : nullptr;
    const std::string* scene = call ? FindMember<std::string>(*call, "scene") : nullptr;
    if (!function || !scene) {
        Log::Error("A remote call names no function or no scene");
        return std::nullopt;
    }
    const PackedList* parameters = FindMember<PackedList>(*call, "parameters");
    return RemoteCall{*function, parameters ? *parameters : PackedList{}, *scene};
}

PackedValue RemoteCall::Packed() const {
    return PackedMap{
        {std::string("func"), function}, {std::string("parameters"), parameters}, {std::string("scene"), scene}};
}

Message RemoteCall::ToMessage() const {
    return Message::Relay(NetUtils::Concat(std::array{ToBytes(header), Pack(Packed())}));
}
