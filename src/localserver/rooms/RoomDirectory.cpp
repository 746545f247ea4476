#include "localserver/rooms/RoomDirectory.h"

std::shared_ptr<ServerRoom> RoomDirectory::RoomFor(const JoinRequest& request) {
    std::erase_if(rooms, [](const auto& entry) { return entry.second->IsOver(); });
    if (!MayEnter(request))
        return nullptr;
    if (!rooms.contains(request.room))
        rooms.emplace(request.room, Open(request));
    return rooms.at(request.room);
}

void RoomDirectory::Update() {
    for (const auto& [name, room] : rooms)
        room->Update();
    std::erase_if(rooms, [](const auto& entry) { return entry.second->IsOver(); });
}

RoomSession::~RoomSession() {
    if (const std::shared_ptr<ServerRoom> joined = room.lock()) {
        joined->Leave(*memberId);
        joined->Update();
    }
}

void RoomSession::OnCommand(const Json& command) {
    if (const std::shared_ptr<ServerRoom> joined = room.lock()) {
        Charge(joined->SizeOfTarget(command));
        joined->Command(*memberId, command);
    } else if (command.Has("Room") && !std::exchange(hasAskedToJoin, true)) {
        Join(command);
    }
}

void RoomSession::OnRelay(const Message& message) {
    if (const std::shared_ptr<ServerRoom> joined = room.lock())
        joined->Relay(*memberId, message);
}

void RoomSession::Join(const Json& command) {
    // A client that measures its latency, perhaps before its login, wants only its pings answered.
    if (command["Room"].AsText().starts_with("ping-"))
        return;
    const std::optional<JoinRequest> request = JoinRequest::From(command, world);
    const std::shared_ptr<ServerRoom> wanted = request ? directory.RoomFor(*request) : nullptr;
    if (!wanted)
        return directory.Dismiss(connection);
    memberId = wanted->Join(connection, *request);
    if (memberId)
        room = wanted;
}
