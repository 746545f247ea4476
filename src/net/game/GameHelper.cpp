#include "net/game/GameHelper.h"

#include "backend/client/Backend.h"
#include "backend/data/SharedSocial.h"
#include "backend/player/User.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "matchmaking/party/PartyHelper.h"
#include "net/room/RoomKeys.h"
#include "presentation/characters/CharacterBuilder.h"
#include "progression/career/CareerDefs.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "race/menus/SinglePlayerMenuController.h"
#include "race/results/ResultsController.h"
#include "race/ui/UIController.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr std::uint32_t offlinePlayerId = 1;
constexpr const char* offlineRoomName = "offlineRoom";

int CountBots(GameType type) {
    if (IsCareerLevel(type))
        return static_cast<int>(GameManager::careerLevel->opponents.size());
    if (type == GameType::TIME_TRIAL || type == GameType::GHOST)
        return 0;
    const bool isChosen = type == GameType::SINGLE_PLAYER && SinglePlayerMenuController::settings;
    return (isChosen ? *SinglePlayerMenuController::settings : SinglePlayerSettings{}).botCount;
}

int CountGhosts(GameType type) {
    if (IsCareerLevel(type))
        return static_cast<int>(GameManager::careerLevel->ghosts.size());
    return type == GameType::TIME_TRIAL || type == GameType::GHOST ? static_cast<int>(GameManager::ghosts.size()) : 0;
}

const DropTable* ChosenItemDrops(GameType type) {
    if (type == GameType::CAREER)
        return &GameManager::careerLevel->itemDrops;
    const std::optional<SinglePlayerSettings>& settings = SinglePlayerMenuController::settings;
    return type == GameType::SINGLE_PLAYER && settings ? &settings->itemDrops : nullptr;
}

} // namespace

GameHelper::GameHelper()
    : offlinePlayer(std::make_shared<Player>(offlinePlayerId)), offlineRoom(std::make_shared<Room>(offlineRoomName)) {}

void GameHelper::OnAwake() {
    NetHelper::OnAwake();
    MatchmakingHelper::OnMatchFound.Add(this, &GameHelper::OnMatchFound);
    MatchmakingHelper::OnAllPlayersJoined.Add(this, &GameHelper::OnAllPlayersJoined);
    Scenes::loaded.Add(this, &GameHelper::OnSceneLoaded);
    LevelManager::OnLevelLoaded.Add(this, &GameHelper::OnLevelLoaded);
    UIController::OnRestartButton.Add(this, &GameHelper::OnRestartButton);
    LapCheck::OnPlayerFinished.Add(this, &GameHelper::OnPlayerFinished);
}

void GameHelper::OnFrame() {
    NetHelper::OnFrame();
    if (lossWhileLoading && !LevelManager::Instance()->IsLoading())
        ThisDisconnected(*std::exchange(lossWhileLoading, {}));
    if (GameManager::gameType == GameType::GHOST || GameManager::IsOnline())
        return;
    // Nothing can end before the player has finished. Asking that first keeps the frames of a race cheap.
    if (!offlineRoom->HasPlayerFinished(*offlinePlayer) || offlineRoom->IsFinished() ||
        !LevelManager::Instance()->IsLevel())
        return;
    if (!offlineRoom->HasAllPlayersFinished())
        offlineRoom->FakeBotResults();
    offlineRoom->SetResultsOffline();
    FinishGame();
}

// A race whose connection is lost keeps its room until the menu is back.
bool GameHelper::IsMultiplayerRoom() const {
    return IsConnected() || (GameManager::IsOnline() && !LevelManager::Instance()->IsMainMenuOrStartup());
}

std::shared_ptr<Room> GameHelper::GetRoom() {
    if (IsMultiplayerRoom())
        return netClient.Room;
    UpdateOffline();
    return offlineRoom;
}

std::shared_ptr<Player> GameHelper::GetPlayer() {
    if (IsMultiplayerRoom())
        return netClient.Me;
    UpdateOffline();
    return offlinePlayer;
}

void GameHelper::UpdateOffline() {
    if (!offlineRoom->HasJoinedRoom)
        InitOfflineRoom();
}

void GameHelper::InitOfflineRoom() {
    // Publishing the members' users asks for the room again.
    if (initingOfflineRoom)
        return;
    initingOfflineRoom = true;
    // The karts of a race that is being left keep their members, so that they can't write into the next race.
    if (!offlinePlayer->PlayerItems.empty())
        Reset();
    try {
        offlineRoom->Reset();
        offlinePlayer->Room = offlineRoom;
        offlinePlayer->Init();
        AddOfflineMembers();
        SetOfflineSpawnOrder();
    } catch (...) {
        LogCaught("InitOfflineRoom");
    }
    initingOfflineRoom = false;
}

void GameHelper::AddOfflineMembers() {
    const GameType type = GameManager::gameType;
    offlineRoom->MasterClientID = offlinePlayer->ID;
    offlineRoom->HasJoinedRoom = true;
    offlineRoom->JoinedRoomTimestamp = Time::UtcNow();
    if (type != GameType::GHOST)
        offlineRoom->AddClient(offlinePlayer);
    offlineRoom->AddGhosts(CountGhosts(type));
    CharacterBuilder::Instance()->InitializeFTUEBotGeneration();
    if (type == GameType::CAREER)
        offlineRoom->AddCareerBots(*GameManager::careerLevel);
    else
        offlineRoom->AddBots(CountBots(type));
    if (const DropTable* table = ChosenItemDrops(type); table && !table->empty())
        offlineRoom->RoomData.Set("Weapons", GetJsonDef(*table));
}

// The player came first, and so starts behind all bots; ghosts stand behind the player.
void GameHelper::SetOfflineSpawnOrder() {
    std::vector<std::uint32_t> ids;
    std::vector<std::string> names;
    for (const std::shared_ptr<Player>& member : offlineRoom->Clients) {
        ids.insert(member->IsGhost ? ids.end() : ids.begin(), member->ID);
        names.push_back(fmt::format("#{} {}", member->ID, member->Username()));
    }
    Log::Info(fmt::format("Init offline room with client list: {}", fmt::join(names, ", ")));
    SetSpawnOrder(std::move(ids), false);
}

std::vector<Ref<LapCheck>>& GameHelper::Karts() {
    const std::vector<std::shared_ptr<Player>>& members = GetCurrentRoomPlayers();
    const auto count = std::ranges::count_if(members, [](const auto& member) { return !!member->Kart(); });
    if (hasKarts && count == std::ssize(karts))
        return karts;
    karts.clear();
    for (const std::shared_ptr<Player>& member : members)
        if (const Ref<SceneObject> kart = member->Kart())
            karts.push_back(kart->Get<LapCheck>());
    hasKarts = true;
    return karts;
}

bool GameHelper::IsSpawnOrderSet() {
    const auto order = GetRoom()->SpawnOrder();
    return order && !order->empty();
}

void GameHelper::SetSpawnOrder(std::vector<std::uint32_t> ids, bool random) {
    if (random)
        Random::rules.Shuffle(ids);
    UpdateRoomData(RoomKeys::spawnOrder, Write(ids));
    Log::Info(fmt::format("Set spawn order: {}", fmt::join(ids, ",")));
}

void GameHelper::UpdateClientData(std::string_view key, Json data) {
    if (IsMultiplayerRoom()) {
        netClient.UpdateClientData(key, std::move(data));
        return;
    }
    // Not through GetPlayer: choosing a kart in the menu is no reason to fill a room with bots.
    offlinePlayer->ClientData.Set(key, std::move(data));
    // A reply of the server replaces the record.
    offlinePlayer->User = User::Me();
}

void GameHelper::UpdateClientData() {
    if (IsMultiplayerRoom())
        netClient.UpdateClientData();
}

void GameHelper::UpdateRoomData(std::string_view key, Json data) {
    if (IsMultiplayerRoom())
        netClient.UpdateRoomData(key, std::move(data));
    else if (MayWriteRoomData())
        offlineRoom->RoomData.Set(key, std::move(data));
}

void GameHelper::UpdateRoomData() {
    if (IsMultiplayerRoom())
        netClient.UpdateRoomData();
    else
        MayWriteRoomData();
}

bool GameHelper::MayWriteRoomData() {
    const bool isMaster = GetPlayer()->IsMaster();
    if (!isMaster)
        Log::Error("Cannot update room data because not master!");
    return isMaster;
}

void GameHelper::UpdateBotData() {
    if (!GetPlayer()->IsMaster())
        return;
    const std::shared_ptr<Room> room = GetRoom();
    for (const std::shared_ptr<Player>& bot : room->Clients) {
        if (!bot->IsBot)
            continue;
        bot->UpdateDeltaClientData();
        if (bot->ClientDataDiff.IsNull())
            continue;
        const Message command = Message::Command(bot->ClientDataMessage());
        Send(command);
        Log::Info(fmt::format("Update bot data: {}", command.StringValue()));
        OnPlayerDataChanged.Raise(bot);
    }
}

void GameHelper::SendDataOf(const Player& member) {
    if (member.IsMe)
        UpdateClientData();
    else
        UpdateBotData();
}

bool GameHelper::IsPartyRace() {
    const Party* party = PartyHelper::GetCurrentParty();
    return party && GetRoom()->RoomData["queue"] == Json(party->Id);
}

void GameHelper::FinishGame() {
    SetRaceFinished(true);
    ResultsController::SetResults();
    OnGameFinished.Raise();
}

void GameHelper::SetRaceFinished(bool finished) {
    FinishedLastRace = finished;
    if (GameManager::IsOnline() && !CustomRaceHelper::IsCustomRace)
        FinishedLastMatchmakingRace = finished;
}

void GameHelper::Reset() {
    OnReset.Raise();
    offlinePlayer = std::make_shared<Player>(offlinePlayerId);
    offlineRoom = std::make_shared<Room>(offlineRoomName);
    ClearKartCache();
}

void GameHelper::OnSceneLoaded(Scene scene) {
    if (scene.name != LevelManager::MainMenuScene && scene.name != LevelManager::StartupScene)
        return;
    if (!CustomRaceHelper::IsCustomRace)
        LeaveLeagueRace();
    Reset();
}

/// Whatever has led away from it.
void GameHelper::LeaveLeagueRace() {
    // As long as its room is joined, no other one can be.
    Disconnect(DisconnectReason::GRACEFUL);
    // Without results nobody has told yet what the race has brought, or cost.
    if (GameManager::IsOnline() && !netClient.Room->GameFinishCalled)
        Backend::Instance()->RefreshUser();
}

void GameHelper::OnLevelLoaded() {
    if (LevelManager::Instance()->IsLevel())
        SetRaceFinished(false);
}

void GameHelper::OnRestartButton() {
    if (!GameManager::IsRestartLocked())
        Reset();
}

void GameHelper::OnPlayerFinished(Ref<LapCheck> lapCheck) {
    if (lapCheck->IsMe())
        SetRaceFinished(true);
}
