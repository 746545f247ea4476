#include "localserver/rooms/CustomRoom.h"

#include "engine/documents/Codes.h"
#include "localserver/rooms/SharedDocument.h"
#include "net/room/RoomKeys.h"

#include <algorithm>

using SharedDocument::IsSet;
using SharedDocument::TextIn;

CustomRoom::CustomRoom(ServerWorld& world, const JoinRequest& first) : RaceRoom(world, first.room) {
    for (const auto& [key, value] : first.roomData.Members())
        if (CustomRoom::MayMasterWrite(key))
            data.Set(key, value);
}

bool CustomRoom::MayMasterWrite(std::string_view key) const {
    constexpr std::string_view serversOwn[] = {RoomKeys::spawnOrder, "startTime",          "Results",     "queue",
                                               RoomKeys::gameId,     RoomKeys::forcedKart, "FriendlyName"};
    return std::ranges::find(serversOwn, key) == std::end(serversOwn);
}

int CustomRoom::MaxPlayers() const {
    constexpr double fewest = 2, usual = 6, most = 8;
    return static_cast<int>(std::clamp(SharedDocument::NumberIn(data, RoomKeys::maxPlayers, usual), fewest, most));
}

std::optional<std::string_view> CustomRoom::Admit(const JoinRequest& request) {
    // The protocol's join has no place of its own for a password, and an invited player knows none.
    if (request.roomData.Has(RoomKeys::password) &&
        !Codes::AreEqualSecrets(TextIn(request.roomData, RoomKeys::password), TextIn(data, RoomKeys::password)))
        return "WRONG_PASSWORD";
    if (phase != Phase::Gathering)
        return "RACE_ACTIVE";
    if (PersonCount() >= MaxPlayers())
        return "FULL";
    KeepBots(MaxPlayers() - PersonCount() - 1);
    return std::nullopt;
}

void CustomRoom::OnRoomCommand(const RoomMember& sender, const Json& command) {
    // Everybody is on the way to a race by the settings that stand.
    if (phase == Phase::Loading && command.Has("RoomData") && sender.id == masterId)
        RemindMaster();
    else if (!command.Has("Kick"))
        RaceRoom::OnRoomCommand(sender, command);
    else if (sender.id == masterId)
        Kick(command["Kick"].As<MemberId>());
}

/// Its game shows a new setting before the server has it.
void CustomRoom::RemindMaster() const {
    SendMessage(*Find(masterId)->connection,
                Message::Command(Json::Object({{"RoomData", SharedDocument::AsDelta(data)}})));
}

void CustomRoom::UpdateGathering() {
    if (PersonCount() == 0)
        return;
    ArrangeBots();
    if (data["friendly_name"].IsText())
        Publish({{"FriendlyName", data["friendly_name"]}});

    const auto isReady = [](const RoomMember& each) {
        return IsSet(each.data, RoomKeys::isReadyInLobby) && !each.data.Has(RoomKeys::totalTime);
    };
    if (members.size() < 2 || !std::ranges::all_of(members, isReady))
        return;
    RemindMaster();
    // Its arrival sends the clients to the track, all or none: each sees the members' data change at another moment.
    PublishSpawnOrder();
    BeginRace();
}

/// Bots are ready when their master is, so a new master gets new ones.
void CustomRoom::ArrangeBots() {
    if (std::exchange(botsMasterId, masterId) != masterId)
        KeepBots(0);
    const int seats = IsSet(data, "bots_enabled") ? MaxPlayers() : 0;
    KeepBots(seats - PersonCount());
    while (std::ssize(members) < seats) {
        const RoomMember& master = *Find(masterId);
        AddBot(NewBotUser(master.trophies),
               Json::Object({{RoomKeys::isReadyInLobby, IsSet(master.data, RoomKeys::isReadyInLobby)}}));
    }
}

void CustomRoom::KeepBots(int count) {
    while (std::ssize(members) - PersonCount() > std::max(count, 0))
        Leave(std::ranges::find(members.rbegin(), members.rend(), true, &RoomMember::IsBot)->id);
}

/// Back in the lobby, a client would take results that still stand for the end of another race.
void CustomRoom::UpdateFinished() {
    if (SecondsInPhase() < secondsResultsStand)
        return;
    Publish({{"Results", nullptr}, {"startTime", nullptr}, {RoomKeys::spawnOrder, nullptr}});
    Enter(Phase::Gathering);
}

/// Bots give way to people, so they aren't counted: the client would refuse to join a room that they fill.
Json CustomRoom::Listing() const {
    const RoomMember* master = Find(masterId);
    return Json::Object({{"Name", name},
                         {"FriendlyName", TextIn(data, "friendly_name")},
                         {"HostPlayer", master ? TextIn(master->data["User"], "Username") : ""},
                         {"SelectedLevel", TextIn(data, RoomKeys::selectedLevel)},
                         {"IsRandomLevel", IsSet(data, RoomKeys::isRandomLevel)},
                         {"InProgress", phase != Phase::Gathering},
                         {"PlayerCount", PersonCount()},
                         {"RealPlayerCount", PersonCount()},
                         {"MaxPlayers", MaxPlayers()},
                         {"Password", TextIn(data, RoomKeys::password)}});
}
