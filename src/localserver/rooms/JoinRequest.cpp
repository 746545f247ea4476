#include "localserver/rooms/JoinRequest.h"

#include "localserver/rooms/SharedDocument.h"
#include "localserver/store/ServerWorld.h"

std::optional<JoinRequest> JoinRequest::From(const Json& command, ServerWorld& world) {
    constexpr size_t longestRoomName = 128;
    const std::optional<int> id = world.players.IdOf(command["UniqueId"].AsText());
    if (!id)
        return std::nullopt;
    JoinRequest request{command["Room"].AsText(), world.players.Load(*id).value(),
                        SharedDocument::Patched(Json::Object(), command["ClientData"]),
                        SharedDocument::Checked(command.Get("RoomData", Json::Object()))};
    if (request.account.hidden.isBanned || request.clientData["User"]["Id"] != Json(*id) ||
        request.room.size() > longestRoomName || !SharedDocument::HasProperName(request.clientData))
        return std::nullopt;
    return request;
}
