#include "matchmaking/custom/RoomListEntry.h"

#include "backend/client/HttpRequest.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "matchmaking/custom/CustomRaceLobbyController.h"
#include "ui/popups/PopupManager.h"

void RoomListEntry::Describe(Description<RoomListEntry>& d) {
    d.Field("Name", &RoomListEntry::Name);
    d.Field("FriendlyName", &RoomListEntry::FriendlyName);
    d.Field("HostPlayer", &RoomListEntry::HostPlayer);
    d.Field("SelectedLevel", &RoomListEntry::SelectedLevel);
    d.Field("IsRandomLevel", &RoomListEntry::IsRandomLevel);
    d.Field("InProgress", &RoomListEntry::InProgress);
    d.Field("PlayerCount", &RoomListEntry::PlayerCount);
    d.Field("RealPlayerCount", &RoomListEntry::RealPlayerCount);
    d.Field("MaxPlayers", &RoomListEntry::MaxPlayers);
    d.Field("Password", &RoomListEntry::Password);
}

std::optional<std::vector<RoomListEntry>> RoomListEntry::ReadAll(const HttpRequest& reply) {
    if (!reply.IsSuccess())
        return std::nullopt;
    try {
        std::vector<RoomListEntry> rooms;
        for (GameServer& server : Read<std::vector<GameServer>>(Json::ParseOrThrow(reply.Response()))) {
            const Json stats = std::exchange(server.Stats, {});
            for (RoomListEntry& room : Read<std::vector<RoomListEntry>>(stats["roomList"])) {
                room.server = server;
                rooms.push_back(std::move(room));
            }
        }
        return rooms;
    } catch (const JsonError& error) {
        Log::Error(fmt::format("The list of rooms can't be read: {}", error.what()));
        return std::nullopt;
    }
}

void RoomListEntry::Refuse(std::string_view reasonKey) {
    PopupManager::Instance()->ErrorPopup(Texts::Of(reasonKey), Texts::Of("POPUP_TITLE_CANNOT_JOIN"));
}

bool RoomListEntry::RequireSeat() const {
    if (InProgress)
        Refuse("ERRORPOPUP_CUSTOM_RACE_RACESTARTED");
    else if (PlayerCount >= MaxPlayers)
        Refuse("ERRORPOPUP_CUSTOM_RACE_FULL");
    return !InProgress && PlayerCount < MaxPlayers;
}

void RoomListEntry::OpenLobby(std::string typedPassword) const {
    Log::Info("Selecting server " + server.ToString());
    Log::Info("Selecting room: " + Name);
    CustomRaceLobbyController::Open({server, Name, std::move(typedPassword)});
}
