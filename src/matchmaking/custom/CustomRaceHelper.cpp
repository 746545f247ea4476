#include "matchmaking/custom/CustomRaceHelper.h"

#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "core/Menus.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "matchmaking/custom/CustomRaceChatHelper.h"
#include "matchmaking/custom/RoomListEntry.h"
#include "net/game/GameHelper.h"
#include "net/room/RoomKeys.h"
#include "race/core/LevelManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

constexpr int usualChatPort = 6002;

void OpenListedRoom(const HttpRequest& reply, std::string_view roomName) {
    const std::vector<RoomListEntry> rooms = RoomListEntry::ReadAll(reply).value_or(std::vector<RoomListEntry>());
    const auto room = std::ranges::find(rooms, roomName, &RoomListEntry::Name);
    if (room == rooms.end())
        RoomListEntry::Refuse("ERRORPOPUP_CONNECTION_FAILED");
    else if (room->RequireSeat())
        room->OpenLobby();
}

} // namespace

void CustomRaceHelper::Describe(Description<CustomRaceHelper>& d) {
    d.Field("AllowedMenusStates", &CustomRaceHelper::AllowedMenusStates);
}

void CustomRaceHelper::OnAwake() {
    IsCustomRace = false;
    MenuStateController::OnMenuStateChanged.Add(this, &CustomRaceHelper::OnMenuStateChanged);
    Scenes::activeChanged.Add(this, &CustomRaceHelper::OnSceneChanged);
    GameHelper::OnJoinedRoom.Add(this, &CustomRaceHelper::OnJoinedRoom);
    GameHelper::OnRoomDataChanged.Add(this, &CustomRaceHelper::OnRoomDataChanged);
    GameHelper::OnDisconnected.Add(this, &CustomRaceHelper::OnDisconnected);
    GameHelper::OnConnectionFailed.Add(this, &CustomRaceHelper::OnConnectionFailed);
}

void CustomRaceHelper::Init(const GameServer& host, const std::string& roomName, Json roomData) {
    IsCustomRace = true;
    if (GameHelper::Instance()->IsConnected())
        return;
    server = host;
    GameHelper::Instance()->Connect({server.Host, server.GamePort, roomName, std::move(roomData)});
}

void CustomRaceHelper::Stop() {
    IsCustomRace = false;
    CustomRaceChatHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
}

void CustomRaceHelper::OnJoinedRoom() {
    hasSpawnOrder = isRaceDue = false;
    if (IsCustomRace)
        CustomRaceChatHelper::Instance()->Connect({server.Host, server.ChatPort > 0 ? server.ChatPort : usualChatPort,
                                                   GameHelper::Instance()->GetRoom()->Name + "chat"});
}

/// The order stands until the race's results have been read, also for a player who is back in the lobby before.
void CustomRaceHelper::OnRoomDataChanged() {
    const bool isSet = IsCustomRace && GameHelper::Instance()->IsSpawnOrderSet();
    if (std::exchange(hasSpawnOrder, isSet) != isSet)
        isRaceDue = isSet;
}

void CustomRaceHelper::OnDisconnected(DisconnectReason reason) {
    if (!IsCustomRace)
        return;
    Stop();
    if (reason == DisconnectReason::GRACEFUL)
        return;
    // A race that has lost its connection goes back to the menu by itself, also when it was only about to begin.
    if (!MenuStateController::Instance() || LevelManager::Instance()->IsLoading()) {
        MenuStateController::nextStart = Menus::customRace;
        return;
    }
    // The notice that comes with it leads home.
    if (reason == DisconnectReason::KICKED || reason == DisconnectReason::RACE_ACTIVE)
        return;
    if (reason == DisconnectReason::SERVER_CLOSED)
        PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_CUSTOM_RACE_CLOSED"),
                                             Texts::Of("ERRORPOPUP_TITLE_CLOSED"));
    else if (reason == DisconnectReason::ERROR)
        PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_CONTENT_DISCONNECTED"),
                                             Texts::Of("ERRORPOPUP_CONNECTION_FAILED"));
    // Whatever screen of the room is open, it would lead back into a new one.
    MenuStateController::OpenMenu(OnlineChecker::IsBackendConnected() ? Menus::customRace : Menus::home);
}

void CustomRaceHelper::OnConnectionFailed() {
    if (!IsCustomRace)
        return;
    PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_CONNECTION_FAILED"));
    OnDisconnected(DisconnectReason::CONNECTION_FAILED);
}

void CustomRaceHelper::CheckBackendConnection() {
    Backend::Instance()->OnlineCheck([self = Ref(this)](const HttpRequest& request) {
        GameHelper& game = *GameHelper::Instance();
        if (!self || !IsCustomRace || game.netClient.Room->HasJoinedRoom || !request.IsNetworkError ||
            request.IsResendPending)
            return;
        self->OnConnectionFailed();
        game.Disconnect(DisconnectReason::GRACEFUL);
    });
}

void CustomRaceHelper::Join(const std::string& roomName, Function<void()> onFailure) {
    PopupManager::Instance()->WaitingPopup("", "");
    Backend::Instance()->GetServers([roomName, onFailure = std::move(onFailure)](const HttpRequest& reply) {
        if (reply.IsResendPending)
            return;
        if (reply.IsError() && onFailure)
            onFailure();
        // The race of the room where the player waited may be about to begin.
        if (PopupManager::Instance()->EndWaiting() && !LevelManager::Instance()->IsLoading())
            OpenListedRoom(reply, roomName);
    });
}

bool CustomRaceHelper::IsMenuStateAllowed(std::string_view id) {
    return std::ranges::count(Instance()->AllowedMenusStates, id) > 0;
}

void CustomRaceHelper::OnMenuStateChanged(std::string id) {
    if (!IsCustomRace)
        return;
    GameHelper& game = *GameHelper::Instance();
    // Nobody is asked before leaving a room that hasn't let them in yet.
    if (!IsMenuStateAllowed(id))
        return game.Disconnect(DisconnectReason::GRACEFUL);
    game.UpdateClientData("isInGarage", id == Menus::garage || id == "KART_SKIN_MENU" || id == Menus::character);
    game.UpdateClientData("isInLobbySettings", id == "CUSTOM_RACE_SETTINGS" || id == "LEVEL_SELECT");
}

void CustomRaceHelper::OnSceneChanged(Scene) {
    if (!IsCustomRace)
        return;
    if (LevelManager::Instance()->IsMainMenuOrStartup())
        Reset();
    else
        SetReady(false);
}

void CustomRaceHelper::SetReady(bool ready) {
    GameHelper& game = *GameHelper::Instance();
    for (const std::shared_ptr<Player>& member : game.GetCurrentRoomPlayers()) {
        if (member->IsLocal()) {
            // Both stand since the last race, and the server would take them for news of the next.
            member->ClientData.Remove(RoomKeys::totalTime);
            member->ClientData.Remove(RoomKeys::isReady);
            member->ClientData.Set(RoomKeys::isReadyInLobby, ready);
        }
    }
    if (game.GetPlayer()->IsMaster())
        game.UpdateBotData();
    game.UpdateClientData();
}

bool CustomRaceHelper::IsLocalPlayerReady() {
    return GameHelper::Instance()->GetPlayer()->DataFlag(RoomKeys::isReadyInLobby);
}

bool CustomRaceHelper::IsAllReady() {
    const std::vector<std::shared_ptr<Player>>& members = GameHelper::Instance()->GetCurrentRoomPlayers();
    return members.size() >= 2 && std::ranges::all_of(members, [](const std::shared_ptr<Player>& member) {
               return member->DataFlag(RoomKeys::isReadyInLobby) && !member->ClientData.Has(RoomKeys::totalTime);
           });
}

void CustomRaceHelper::OnFrame() {
    LevelManager& levels = *LevelManager::Instance();
    if (!IsCustomRace || !isRaceDue || levels.IsLoading() || !levels.IsMainMenu())
        return;
    isRaceDue = false;
    GameHelper& game = *GameHelper::Instance();
    const std::shared_ptr<Room> room = game.GetRoom();
    room->DisconnectedClients.clear();
    const Json& track = room->RoomData[RoomKeys::selectedLevel];
    // Whoever lacks the host's track must not keep the others waiting for it.
    if (!levels.Load(track.IsText() ? track.AsText() : levels.SelectedLevelId(), GameType::MULTIPLAYER))
        game.Disconnect(DisconnectReason::ERROR);
}

void CustomRaceHelper::Reset() {
    GameHelper& game = *GameHelper::Instance();
    const bool isMaster = game.GetPlayer()->IsMaster();
    Log::Info(fmt::format("Custom race reset!! IsMaster: {}", isMaster ? "True" : "False"));
    for (const std::shared_ptr<Player>& member : game.GetCurrentRoomPlayers())
        member->PlayerItems.clear();
    game.GetRoom()->GameFinishCalled = false;
    Log::Info(isMaster ? "Reset custom race" : "Not master what what whaaat");
    DrawWhatIsRandom();
}

void CustomRaceHelper::DrawWhatIsRandom() {
    GameHelper& game = *GameHelper::Instance();
    if (!game.GetPlayer()->IsMaster())
        return;
    if (game.GetRoom()->RoomData[RoomKeys::isRandomLevel] == Json(true))
        LevelManager::Instance()->SetRandomLevel();
    if (game.GetRoom()->RoomData[RoomKeys::isRandomMirrored] == Json(true))
        LevelManager::Instance()->RandomizeMirroredMode();
}
