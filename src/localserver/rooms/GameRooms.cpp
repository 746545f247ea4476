#include "localserver/rooms/GameRooms.h"

#include "localserver/rooms/CustomRoom.h"
#include "localserver/rooms/LeagueRoom.h"

void GameRooms::OpenFor(const Match& match) {
    rooms[match.RoomName()] = std::make_shared<LeagueRoom>(world, match);
}

bool GameRooms::MayEnter(const JoinRequest& request) const {
    return rooms.contains(request.room) || !request.room.starts_with(Match::roomPrefix);
}

std::shared_ptr<ServerRoom> GameRooms::Open(const JoinRequest& first) {
    return std::make_shared<CustomRoom>(world, first);
}

Json GameRooms::ServerEntry(const std::string& host) const {
    Json roomList = Json::List();
    for (const auto& [name, room] : rooms)
        if (const auto* custom = dynamic_cast<const CustomRoom*>(room.get()); custom && !custom->IsOver())
            roomList.Append(custom->Listing());
    return Json::Object({{"Id", 1},
                         {"Host", host},
                         {"GamePort", ports.game},
                         {"MatchmakingPort", ports.matchmaking},
                         {"ChatPort", ports.chat},
                         {"Region", "EU"},
                         {"IsEnabled", true},
                         {"IsMatchmakingServer", true},
                         {"Stats", Json::Object({{"roomList", std::move(roomList)}})}});
}

bool ChatRooms::MayEnter(const JoinRequest& request) const {
    const std::optional<Clan>& clan = request.account.Clan;
    return !request.room.starts_with("clan_") || (clan && request.room == "clan_" + std::to_string(clan->Id));
}

std::shared_ptr<ServerRoom> ChatRooms::Open(const JoinRequest& first) {
    return std::make_shared<ServerRoom>(world, first.room);
}
