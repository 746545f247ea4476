// The half of `GameHelper` that has a server behind it.

#include "net/game/GameHelper.h"

#include "backend/data/Shared.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/transport/MultiplayerHelper.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "services/ads/AdManager.h"
#include "ui/popups/PopupManager.h"
#include "weapons/core/WeaponManager.h"

namespace {

/// Relays that begin so are emotes, which have a listener of their own.
constexpr std::string_view emotePrefix = "vanity";

const char* ReasonKey(DisconnectReason reason) {
    switch (reason) {
    case DisconnectReason::GRACEFUL:
        return "ERRORPOPUP_CONTENT_DISCONNECTED";
    case DisconnectReason::SERVER_CLOSED:
        return "ERRORPOPUP_TITLE_CLOSED";
    case DisconnectReason::CONNECTION_FAILED:
        return "ERRORPOPUP_CONNECTION_FAILED";
    case DisconnectReason::KICKED:
        return "ERRORPOPUP_CONTENT_KICKED";
    case DisconnectReason::RACE_ACTIVE:
        return "ERRORPOPUP_CUSTOM_RACE_RACESTARTED";
    default:
        return "POPUP_TITLE_ERROR";
    }
}

} // namespace

void GameHelper::OnMatchFound(const MatchmakingResult& match) {
    if (IsConnected() || Extensions::IsConnecting(&netClient))
        return;
    const MatchmakingGame& game = match.Game;
    const WeaponManager& weapons = *WeaponManager::Instance();
    ConnectData room{game.Server.Host, game.Server.GamePort, game.Room};
    if (game.ItemMode > 0 && game.ItemMode < std::ssize(weapons.weaponsModes))
        room.roomData = Json::Object({{"Weapons", GetJsonDef(weapons.GetItemDrops(game.ItemMode))}});
    Connect(std::move(room));
}

void GameHelper::OnAllPlayersJoined(const MatchmakingResult& match) {
    // A room that can't be raced in must not keep the others waiting.
    if (!LevelManager::Instance()->Load(match.Game.Scene, GameType::MULTIPLAYER, match.Game.Mirrored))
        Disconnect(DisconnectReason::ERROR);
}

bool GameHelper::IsRoomReady() const {
    const bool isReady = Extensions::GetPing(&netClient);
    if (!isReady)
        Log::Info(netClient.Tcp ? "tcp ping is null" : "tcp is null");
    return isReady;
}

void GameHelper::KickPlayer(std::uint32_t id) {
    if (GetPlayer()->IsMaster())
        Send(Message::Command(Json::Object({{"Kick", id}})));
    else
        Log::Error("Cannot kick because not master");
}

void GameHelper::ThisRoomDataChanged() {
    Room& room = *netClient.Room;
    if (room.IsFinished() && !std::exchange(room.GameFinishCalled, true))
        FinishGame();
}

void GameHelper::ThisDataReceived(const Message& message) {
    if (!message.IsRelay() || message.StringValue().starts_with(emotePrefix))
        return;
    int position = 0;
    if (!MultiplayerHelper::Holds(message.Data, position, sizeof(std::uint32_t))) {
        Log::Error("A relay names no sender");
        return;
    }
    const std::uint32_t senderId = MultiplayerHelper::BufferReadUInt(message.Data, position);
    const std::shared_ptr<Player> sender = netClient.Room->GetPlayer(senderId);
    // A relay never comes back to its sender, so one in the name of a member that is driven here is forged.
    if (!sender)
        Log::Error(fmt::format("Player not found: {}", senderId));
    else if (!sender->IsLocal())
        sender->OnReceiveData(message.Data, position);
}

void GameHelper::ThisDisconnected(DisconnectReason reason) {
    const LevelManager& levels = *LevelManager::Instance();
    if (!GameManager::IsOnline())
        return;
    if (reason == DisconnectReason::GRACEFUL) {
        // A league race that is left early counts towards the next break, too.
        if (levels.IsLevel() && !FinishedLastMatchmakingRace)
            AdManager::SetRacesSinceInterstitial(AdManager::GetRacesSinceInterstitial() + 1);
        return;
    }
    // The podium needs no server.
    if (levels.IsLoading())
        lossWhileLoading = reason;
    else if (levels.IsLevel() && !netClient.Room->GameFinishCalled)
        LeaveRace(reason);
}

void GameHelper::LeaveRace(DisconnectReason reason) const {
    if (FinishedLastMatchmakingRace) {
        PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_CONTENT_DISCONNECTED"), DcReasonToString(reason));
    } else {
        Settings::Set(showDisconnectPopupKey, 1);
        Settings::Save();
    }
    // After such a loss the next break can wait for one more race.
    if (AdManager::EnoughRacesSinceInterstitial())
        AdManager::SetRacesSinceInterstitial(Shared::sharedData().AdSettings.InterstitialRacesRequired - 1);
    LevelManager::Instance()->LoadMenu();
}

std::string GameHelper::DcReasonToString(DisconnectReason reason) {
    return Texts::Of(ReasonKey(reason));
}
