#include "localserver/rooms/GameRooms.h"

#include "localserver/clans/Roster.h"
#include "localserver/rooms/ClanRoom.h"
#include "localserver/rooms/CustomRoom.h"
#include "localserver/rooms/LeagueRoom.h"
#include "localserver/store/ServerWorld.h"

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
    // Nobody types as much, and everybody who opens the list gets all of it.
    constexpr size_t longestListing = 1000;
    Json roomList = Json::List();
    for (const auto& [name, room] : rooms)
        if (const auto* custom = dynamic_cast<const CustomRoom*>(room.get()); custom && !custom->IsOver())
            if (Json listing = custom->Listing(); listing.Text().size() <= longestListing)
                roomList.Append(std::move(listing));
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

bool GameRooms::IsIn(const std::string& room, int playerId) const {
    const auto found = rooms.find(room);
    return found != rooms.end() && found->second->HasPlayer(playerId);
}

bool ChatRooms::MayEnter(const JoinRequest& request) const {
    const int player = request.account.Id;
    if (const std::optional<int> clan = ClanRoom::ClanIn(request.room))
        return Roster::ClanOf(world.database, player) == clan;
    constexpr std::string_view chatSuffix = "chat";
    return request.room.ends_with(chatSuffix) &&
           gameRooms.IsIn(request.room.substr(0, request.room.size() - chatSuffix.size()), player);
}

std::shared_ptr<ServerRoom> ChatRooms::Open(const JoinRequest& first) {
    if (const std::optional<int> clan = ClanRoom::ClanIn(first.room))
        return std::make_shared<ClanRoom>(world, first.room, *clan, gameRooms);
    return std::make_shared<ServerRoom>(world, first.room);
}
