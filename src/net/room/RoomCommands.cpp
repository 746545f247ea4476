// The half of `Room` that follows a server.

#include "net/room/Room.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "net/game/PeerData.h"

#include <algorithm>

void Room::Parse(const Json& room, const std::shared_ptr<Player>& me) {
    Reset();
    MasterClientID = room.Get<std::uint32_t>("MasterClientID");
    Name = room.Get<std::string>("Name");
    RoomData = PatchObject(RoomData, room["RoomData"]);
    Log::Info(fmt::format("Parse room: {} {}", Name, ForLog(RoomData)));
    if (const Json& clients = room["Clients"]; !clients.IsNull())
        for (const JsonMember& client : clients.Members())
            ParseClient(client.value, me, true);
    HasJoinedRoom = true;
    JoinedRoomTimestamp = Time::UtcNow();
    OnJoinedRoom.Raise();
}

std::shared_ptr<Player> Room::ParseClient(const Json& client, const std::shared_ptr<Player>& me, bool isRoomInit) {
    if (!client["ID"].IsNumber()) {
        Log::Error("Client was not found!");
        return nullptr;
    }
    const auto id = client["ID"].As<std::uint32_t>();
    const std::shared_ptr<Player> known = GetPlayer(id, false);
    const std::shared_ptr<Player> member = known ? known : id == me->ID ? me : std::make_shared<Player>(id);
    member->Room = weak_from_this();

    const bool wasBot = member->IsBot;
    if (member != me) {
        member->IsBot = client.Get<bool>("IsBot");
        if (isRoomInit)
            member->ReceiveClientData(member->ClientDataDiff = client["ClientData"]);
        else
            SetClientData(member, client["ClientData"]);
    }
    if (!known)
        Clients.push_back(member);
    // Only now: the looks are sent for the bots that are members.
    if (member->IsBot && !wasBot && me->IsMaster())
        DressServerBot(*member);
    if (!known && !isRoomInit)
        OnPlayerJoined.Raise(member);
    return member;
}

void Room::ParseClientLeft(const Json& command) {
    const auto id = command.Get<std::uint32_t>("ClientLeft");
    const std::shared_ptr<Player> member = GetPlayer(id, false);
    if (const auto master = command.Get("MasterID", MasterClientID); master != MasterClientID) {
        MasterClientID = master;
        OnMasterChanged.Raise(Master());
    }
    if (!member) {
        Log::Error(fmt::format("ClientLeft: player not found: {}", id));
        return;
    }
    MoveItemsToMaster(*member);
    std::erase(Clients, member);
    DisconnectedClients.push_back(member);
    OnPlayerLeft.Raise(member);
}

void Room::SetRoomData(const Json& delta) {
    if (delta.IsNull())
        return;
    RoomData = PatchObject(RoomData, delta);
    Log::Info(fmt::format("set room data: {}\ndiff:{}", ForLog(RoomData), ForLog(delta)));
    OnRoomDataChanged.Raise();
}

void Room::SetClientData(const std::shared_ptr<Player>& player, const Json& delta) {
    if (delta.IsNull())
        return;
    player->ReceiveClientData(delta);
    OnPlayerDataChanged.Raise(player);
}

void Room::MoveItemsToMaster(Player& player) const {
    // An item that moves leaves the map.
    for (auto next = player.PlayerItems.begin(); next != player.PlayerItems.end();)
        if (PlayerItem& item = (next++)->second; item.ItemId != Player::kartItem && item.SceneObject)
            MoveItemToMaster(item);
}

void Room::MoveItemToMaster(PlayerItem& item) const {
    if (const std::shared_ptr<Player> master = Master(); master && master.get() != item.Owner)
        MoveItem(item, *master);
}

void Room::MoveItem(PlayerItem& item, Player& newOwner) {
    Log::Info(fmt::format("Move item {} from player {} to {}", item.ItemId, item.Owner->ID, newOwner.ID));
    auto entry = item.Owner->PlayerItems.extract(item.ItemId);
    item.Owner = &newOwner;
    if (item.OnOwnerChanged)
        item.OnOwnerChanged(newOwner);
    newOwner.PlayerItems.insert(std::move(entry));
}

std::string Room::ForLog(Json data) {
    if (data.IsObject())
        for (JsonMember& member : data.Members())
            if (EqualsIgnoringCase(member.name, "password"))
                member.value = "***";
    return data.Text();
}
