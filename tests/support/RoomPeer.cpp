/*
 * Speaks the room protocol from a player's side and mirrors the room from the server's answers.
 * Commands go out as JSON, with room and client data as differences. Nothing arrives by itself:
 * Read empties the connection, applies room commands in order through Take and keeps other packets
 * for the test.
 */
#include "support/RoomPeer.h"

#include "core/JsonExtensions.h"
#include "engine/documents/Codes.h"

Account RoomPeer::NewPlayer(ServerWorld& world, int trophies) {
    Account player = world.newPlayer;
    player.SkillRating = trophies;
    player.UserGuid = Codes::NewUuid();
    player.Id = world.players.Create(player, player.UserGuid);
    return player;
}

Json RoomPeer::JoinCommand(const User& player, const std::string& room, Json roomData, Json clientData) {
    clientData.Set("User", player.GetPublicObject());
    // The user was set just above, so there is something to tell even when a caller passes no
    // client data. The check by value() throws if no difference comes back.
    return Json::Object({{"Room", room},
                         {"ClientData", JsonExtensions::GetDiff(clientData).value()},
                         {"UniqueId", player.UserGuid},
                         {"RoomData", std::move(roomData)}});
}

void RoomPeer::Tell(MemberId member, const std::string& key, Json value) {
    // Reads first, so that the difference is taken from the newest known data. The change is made
    // in the local copy too, without waiting for an echo.
    Json& data = Read().members[member].data;
    const Json before = data;
    if (value.IsNull())
        data.Remove(key);
    else
        data.Set(key, std::move(value));
    // Setting a key to the value it already has gives no difference, and nothing is sent.
    if (const std::optional<Json> delta = JsonExtensions::Diff(before, data))
        Send(Json::Object({{"ID", member}, {"ClientData", *delta}}));
}

void RoomPeer::SetRoomData(const Json& values) {
    Send(Json::Object({{"RoomData", JsonExtensions::GetDiff(values).value()}}));
}

RoomPeer& RoomPeer::Read() {
    Bytes unfinished;
    // The exchange empties the connection's buffer, so no message is taken in twice by a later
    // Read.
    for (const Message& message :
         Message::GetMultiplayerPackets(unfinished, ToBytes(std::exchange(connection.sent, {})))) {
        if (message.IsCommand())
            Take(Json::ParseOrThrow(message.StringValue()));
        else
            packets.push_back(message);
    }
    return *this;
}

void RoomPeer::Take(const Json& command) {
    // Most kinds of command needn't carry an id; the one already known then stays.
    id = command.Get("ClientID", id);
    if (const Json* room = command.Find("Room")) {
        masterId = room->Get<MemberId>("MasterClientID");
        // A whole room starts the data afresh, whereas a later change is patched onto what is
        // there.
        roomData = JsonExtensions::GetPatch((*room)["RoomData"]);
        for (const JsonMember& client : (*room)["Clients"].Members())
            TakeClient(client.value);
    } else if (const Json* delta = command.Find("RoomData")) {
        roomData = JsonExtensions::Patch(roomData, *delta);
    } else if (const Json* client = command.Find("Client")) {
        TakeClient(*client);
    } else if (command.Has("ClientLeft")) {
        members.erase(command.Get<MemberId>("ClientLeft"));
        masterId = command.Get("MasterID", masterId);
    } else {
        notice = command;
    }
}

void RoomPeer::TakeClient(const Json& client) {
    // An unknown id makes a member with empty data, so newcomers and changes can take the same
    // path.
    Member& member = members[client.Get<MemberId>("ID")];
    member = {JsonExtensions::Patch(member.data, client["ClientData"]), client.Get<bool>("IsBot")};
}

std::vector<MemberId> RoomPeer::Bots() const {
    std::vector<MemberId> bots;
    for (const auto& [memberId, member] : members)
        if (member.isBot)
            bots.push_back(memberId);
    return bots;
}
