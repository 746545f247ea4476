#include "localserver/rooms/ServerRoom.h"

#include "core/JsonExtensions.h"
#include "localserver/rooms/SharedDocument.h"

#include <algorithm>

namespace {

/// "IsBot" goes with every change: a client takes a missing one for false.
Json ClientObject(const RoomMember& member, Json delta) {
    return Json::Object({{"ID", member.id}, {"ClientData", std::move(delta)}, {"IsBot", member.IsBot()}});
}

Message ClientNotice(const RoomMember& member, Json delta) {
    return Message::Command(Json::Object({{"Client", ClientObject(member, std::move(delta))}}));
}

} // namespace

std::optional<MemberId> ServerRoom::Join(Connection& connection, const JoinRequest& request) {
    if (const std::optional<std::string_view> refusal = Admit(request)) {
        Dismiss(connection, *refusal);
        return std::nullopt;
    }
    const auto earlier = std::ranges::find(members, request.account.Id, &RoomMember::playerId);
    const MemberId earlierId = earlier == members.end() ? 0 : earlier->id;

    const MemberId id = nextId++;
    if (masterId == 0)
        masterId = id;
    const Account& player = request.account;
    Add({id, request.clientData, &connection, player.Id, player.SkillRating, player.BotDifficulty});
    SendMessage(connection, Message::Command(Json::Object({{"ClientID", id}, {"Room", Snapshot()}})));
    // Who comes back after losing a connection may be here before the server has noticed the loss.
    Kick(earlierId);
    OnJoined(*Find(id));
    Update();
    return id;
}

void ServerRoom::Add(RoomMember member) {
    Broadcast(ClientNotice(member, SharedDocument::AsDelta(member.data)));
    members.push_back(std::move(member));
}

void ServerRoom::AddBot(Json user, Json clientData) {
    const MemberId id = nextId++;
    const int trophies = user.Get<int>("SkillRating");
    user.Set("Id", id);
    clientData.Set("User", std::move(user));
    Add({.id = id, .data = std::move(clientData), .trophies = trophies});
}

Json ServerRoom::Snapshot() const {
    Json clients = Json::Object();
    for (const RoomMember& member : members)
        clients.Set(std::to_string(member.id), ClientObject(member, SharedDocument::AsDelta(member.data)));
    return Json::Object({{"MasterClientID", masterId},
                         {"Name", name},
                         {"RoomData", SharedDocument::AsDelta(data)},
                         {"Clients", std::move(clients)}});
}

void ServerRoom::Leave(MemberId id) {
    const auto place = std::ranges::find(members, id, &RoomMember::id);
    if (place == members.end())
        return;
    const RoomMember gone = std::move(*place);
    members.erase(place);
    if (id == masterId) {
        const auto heir = std::ranges::find(members, false, &RoomMember::IsBot);
        masterId = heir == members.end() ? 0 : heir->id;
    }
    Broadcast(Message::Command(Json::Object({{"ClientLeft", id}, {"MasterID", masterId}})));
    OnLeft(gone);
}

void ServerRoom::Kick(MemberId id) {
    if (const RoomMember* member = Find(id); member && !member->IsBot())
        Dismiss(*member->connection, {});
    Leave(id);
}

void ServerRoom::Command(MemberId senderId, const Json& command) {
    const RoomMember* sender = Find(senderId);
    if (!sender)
        return;
    if (command.Has("ClientData"))
        ChangeClientData(*sender, command["ID"].As<MemberId>(), command["ClientData"]);
    else
        OnRoomCommand(*sender, command);
    Update();
}

size_t ServerRoom::SizeOfTarget(const Json& command) const {
    if (!command.Has("ClientData"))
        return command.Has("RoomData") ? data.Text().size() : 0;
    const RoomMember* member = Find(command["ID"].As<MemberId>());
    return member ? member->data.Text().size() : 0;
}

void ServerRoom::ChangeClientData(const RoomMember& sender, MemberId id, const Json& delta) {
    if (!Controlled(sender, id))
        return;
    RoomMember& member = *std::ranges::find(members, id, &RoomMember::id);
    Json changed = SharedDocument::Patched(member.data, delta);
    if (changed["User"]["Id"] != member.data["User"]["Id"] || !SharedDocument::HasProperName(changed))
        return;
    member.data = std::move(changed);
    Broadcast(ClientNotice(member, delta), sender.id);
}

void ServerRoom::Relay(MemberId senderId, const Message& message) {
    if (const RoomMember* sender = Find(senderId))
        OnRelay(*sender, message);
}

void ServerRoom::Publish(std::initializer_list<JsonMember> changes) {
    // As whole values: they fit whatever a master's copy has there.
    Json delta = Json::Object();
    for (const auto& [key, value] : changes) {
        if (data[key] == value)
            continue;
        if (value.IsNull())
            delta.Set(key, Json::List({data[key], 0, 0}));
        else
            delta.Set(key, data.Has(key) ? Json::List({data[key], value}) : Json::List(std::vector{value}));
    }
    if (delta.Size() == 0)
        return;
    data = JsonExtensions::Patch(data, delta);
    Broadcast(Message::Command(Json::Object({{"RoomData", std::move(delta)}})));
}

void ServerRoom::Broadcast(const Message& message, MemberId except) const {
    const Bytes frame = message.Frame();
    for (const RoomMember& member : members)
        if (!member.IsBot() && member.id != except)
            member.connection->Send(AsText(frame));
}

const RoomMember* ServerRoom::Find(MemberId id) const {
    const auto found = std::ranges::find(members, id, &RoomMember::id);
    return found == members.end() ? nullptr : &*found;
}

const RoomMember* ServerRoom::Controlled(const RoomMember& sender, MemberId id) const {
    const RoomMember* member = Find(id);
    return member && (id == sender.id || (member->IsBot() && sender.id == masterId)) ? member : nullptr;
}

bool ServerRoom::HasPlayer(int playerId) const {
    return std::ranges::count(members, playerId, &RoomMember::playerId) > 0;
}

int ServerRoom::PersonCount() const {
    return static_cast<int>(std::ranges::count(members, false, &RoomMember::IsBot));
}
