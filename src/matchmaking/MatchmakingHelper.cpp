#include "matchmaking/MatchmakingHelper.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "core/Menus.h"
#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Texts.h"
#include "kart/data/KartManager.h"
#include "matchmaking/party/PartyHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/RoomKeys.h"
#include "net/servers/Hosts.h"
#include "net/servers/ServerHelper.h"
#include "race/core/LevelManager.h"
#include "startup/guards/GameReloadHandler.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

constexpr double longestWaitForPlayers = 15;

/// The nearest server first. The matchmaker can compare only all of them or none.
Json ListPings() {
    constexpr double slowest = 1e6;
    std::vector<Json> pings;
    for (const ProbedServer& server : ServerHelper::Instance()->Servers()) {
        if (!server.IsDone()) {
            Log::Error(fmt::format("Could not get servers pings: {} has not answered", server.ToString()));
            return Json::List();
        }
        const auto milliseconds = static_cast<int>(std::clamp(server.LowestLatency() * 1000, -slowest, slowest));
        pings.push_back(Json::Object({{"Host", server.Host}, {"Id", server.Id}, {"Ping", milliseconds}}));
    }
    std::ranges::stable_sort(pings, {}, [](const Json& entry) { return entry["Ping"].AsWhole(); });
    return Json::List(std::move(pings));
}

int CountSeats(const Room& room) {
    if (!room.RoomData.Has(RoomKeys::maxPlayers))
        Log::Error("Couldn't read max_players from RoomData!");
    return room.DataInt(RoomKeys::maxPlayers, Shared::sharedData().Settings.Matchmaking.PlayerCount);
}

} // namespace

void MatchmakingHelper::OnAwake() {
    NetHelper::OnAwake();
    MenuStateController::OnBackButton.Add(this, [this](const std::string&) {
        Cancel();
        SetQueue({});
    });
    GameHelper::OnDisconnected.Add(this, [this](DisconnectReason) { Cancel(); });
    GameHelper::OnConnectionFailed.Add(this, &MatchmakingHelper::Cancel);
    GameReloadHandler::OnGameReloaded.Add(this, [this] { Disconnect(DisconnectReason::GRACEFUL); });
}

void MatchmakingHelper::OnFrame() {
    NetHelper::OnFrame();
    if (!IsMatchFound() || !AllPlayersConnectedAndReady())
        return;
    Log::Info("All players joined. Send start game event..");
    // Listeners may cancel, and one that throws must not get the race announced again in every frame.
    const MatchmakingResult match = *latestResult;
    Guarded("OnAllPlayersJoined", [&] { OnAllPlayersJoined.Raise(match); });
    latestResult.reset();
}

void MatchmakingHelper::OnPause(bool paused) {
    if (paused && !LevelManager::Instance()->IsLevel())
        Disconnect(DisconnectReason::GRACEFUL);
}

void MatchmakingHelper::SetQueue(std::string name) {
    queue = std::move(name);
    GameHelper::Instance()->UpdateClientData("Queue", queue);
}

void MatchmakingHelper::EnsureQueue() {
    if (!queue.empty())
        return;
    Log::Error("Queue was empty, seting it back to Ranked");
    SetQueue(std::string(rankedQueue));
}

void MatchmakingHelper::Connect() {
    if (queue.empty())
        throw std::logic_error("Attempting to join undefined mm queue");
    Connect({Hosts::MatchmakingHost(Backend::Instance()->serverType), Hosts::MatchmakingPort});
    connectTime = Time::UtcNow();
    latestResult.reset();
}

void MatchmakingHelper::Cancel() {
    latestResult.reset();
    KartManager::Instance()->RestoreKart();
}

void MatchmakingHelper::ThisConnected() {
    if (queue.empty()) {
        Log::Error("Connected to matchmaking but queue is undefined");
        return;
    }
    Player& me = *netClient.Me;
    me.ClientData.Set("Pings", ListPings());
    me.ClientData.Set("Queue", queue);
    SwitchToPartyKart();

    const std::string& guid = User::Me()->UserGuid;
    const Json clientData = me.ShareAllClientData();
    Send(Message::Command(
        Json::Object({{"Room", guid + Codes::NewUuid()}, {"ClientData", clientData}, {"UniqueId", guid}})));
    // Without the GUID, which logs the player in.
    Log::Info("Join matchmaking...\n" + clientData.Text());
    OnJoinedMatchmaking.Raise();
}

void MatchmakingHelper::SwitchToPartyKart() const {
    const Party* party = queue == rankedQueue ? nullptr : PartyHelper::GetCurrentParty();
    if (party && party->Id == queue && !party->MatchmakingSettings.PartyKart.empty())
        KartManager::Instance()->LendKart(party->MatchmakingSettings.PartyKart);
}

void MatchmakingHelper::ThisDataReceived(const Message& message) {
    if (!message.IsCommand() || IsMatchFound() || !message.Json()->Has("Matchmaking"))
        return;
    latestResult = Read<MatchmakingResult>((*message.Json())["Matchmaking"]);
    if (!IsMatchFound())
        return;
    // Not the whole message: the server's entry lists its rooms with their passwords.
    Log::Info(fmt::format("Matched for {} on {}", latestResult->Game.Scene, latestResult->Game.Server.ToString()));
    Log::Info("Match found! Waiting for players...");
    latestResult->matchmakingTime = static_cast<float>((Time::UtcNow() - connectTime).TotalSeconds());
    MatchmakingRoom = latestResult->Game.Room;
    OnMatchFound.Raise(MatchmakingResult(*latestResult));
    Disconnect(DisconnectReason::GRACEFUL);
}

void MatchmakingHelper::ThisConnectionFailed() {
    // It may have moved, and the next search should find it.
    ServerHelper::Instance()->Request();
    ThisDisconnected(DisconnectReason::CONNECTION_FAILED);
}

void MatchmakingHelper::ThisDisconnected(DisconnectReason reason) {
    if (reason == DisconnectReason::GRACEFUL || IsMatchFound())
        return;
    KartManager::Instance()->RestoreKart();
    PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_MATCHMAKING_CONNECTIONFAILED"));
    MenuStateController::OpenMenu(Menus::home);
}

bool MatchmakingHelper::AllPlayersConnectedAndReady() const {
    const char* obstacle = FindObstacle();
    if (obstacle)
        Log::Info(obstacle);
    return !obstacle;
}

const char* MatchmakingHelper::FindObstacle() const {
    GameHelper& game = *GameHelper::Instance();
    if (!IsMatchFound())
        return "IsMatchFound is false";
    if (!game.IsRoomReady() || !game.GetRoom()->HasJoinedRoom)
        return "room is not ready";
    if (game.GetRoom()->Name != latestResult->Game.Room)
        return "room name mismatch";
    if (!AllPlayersJoined())
        return "all players not joined";
    return game.IsSpawnOrderSet() ? nullptr : "spawn order is not set!";
}

bool MatchmakingHelper::AllPlayersJoined() const {
    if (!IsMatchFound()) {
        Log::Info(latestResult ? "match is not found" : "latest results is null");
        return false;
    }
    if (HasTimelimitReached()) {
        Log::Info("Timelimit reached. Ignore missing players.");
        return true;
    }
    const std::shared_ptr<Room> room = GameHelper::Instance()->GetRoom();
    if (const int seats = CountSeats(*room); seats != std::ssize(room->Clients)) {
        Log::Info(fmt::format("client count mismatch. max_players: {}, room clients: {}", seats, room->Clients.size()));
        return false;
    }
    for (const User& user : latestResult->Clients) {
        if (!room->GetUser(user.Id, true)) {
            Log::Info(fmt::format("user not found: {}", user.Id));
            return false;
        }
    }
    return true;
}

bool MatchmakingHelper::IsMatchmaking() {
    const std::string& room = Instance()->MatchmakingRoom;
    return !room.empty() && room == GameHelper::Instance()->GetRoom()->Name;
}

bool MatchmakingHelper::IsRankedGame() {
    GameHelper& game = *GameHelper::Instance();
    return game.IsMultiplayerRoom() && game.GetRoom()->RoomData["queue"] == Json(rankedQueue);
}

bool MatchmakingHelper::HasTimelimitReached() {
    return GameHelper::Instance()->GetRoom()->TimeInRoom() >= longestWaitForPlayers;
}
