#include "matchmaking/custom/CustomRaceLobbyController.h"

#include "backend/player/User.h"
#include "core/Extensions.h"
#include "core/Menus.h"
#include "core/Phrases.h"
#include "core/widgets/AnimatedButton.h"
#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Texts.h"
#include "engine/documents/Unicode.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "matchmaking/custom/CustomRaceSettingsController.h"
#include "net/game/GameHelper.h"
#include "net/room/RoomKeys.h"
#include "net/servers/ServerHelper.h"
#include "race/core/LevelManager.h"
#include "race/menus/LevelSelectController.h"
#include "social/clans/ClanChatHelper.h"
#include "social/profile/NameColorer.h"
#include "social/profile/ProfileMenuController.h"
#include "startup/guards/MaintenanceManager.h"
#include "ui/menu/FeatureLinks.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"
#include "weapons/core/WeaponManager.h"

namespace {

bool IsInRoom() {
    GameHelper& game = *GameHelper::Instance();
    return CustomRaceHelper::IsCustomRace && game.IsMultiplayerRoom() && game.GetRoom()->HasJoinedRoom;
}

std::string SummaryOf(const CustomRaceSettings& settings) {
    const auto line = [](std::string_view labelKey, const std::string& value) {
        return Phrases::Labelled(Texts::Upper(Texts::Of(labelKey)), "<color=Yellow>" + value + "</color>");
    };
    const auto yesOrNo = [](bool yes) { return Texts::Of(yes ? "BUTTON_YES" : "BUTTON_NO"); };
    const std::string& itemMode = WeaponManager::Instance()->weaponsModes.at(settings.itemMode).localization;
    const std::string mirroring = settings.isRandomMirrored
                                      ? Texts::Of("TRACK_TITLE_RANDOM")
                                      : yesOrNo(settings.mirroredMode != CustomRaceSettings::plain);
    return Extensions::Join(std::array{line("SETTINGS_CUSTOMRACE_LAPCOUNT", std::to_string(settings.lapCount)),
                                       line("SETTINGS_CUSTOMRACE_ITEMMODE", Texts::Of(itemMode)),
                                       line("UI_BOTS", yesOrNo(settings.botsEnabled)),
                                       line("TITLE_LEVEL_FLIPPED_TRACK", mirroring)},
                            "\n");
}

/// So that the settings show the room's track to a master who hasn't chosen it.
void SelectRoomsTrack() {
    const auto settings = CustomRaceSettings::In(GameHelper::Instance()->GetRoom()->RoomData);
    if (settings.isRandomLevel)
        LevelManager::Instance()->SelectRandomLevel();
    else
        LevelManager::Instance()->SelectLevel(settings.selectedLevel);
}

} // namespace

void PlayerItemHelper::Describe(Description<PlayerItemHelper>& d) {
    d.Field("Username", &PlayerItemHelper::Username, Mark::Required);
    d.Field("readyIcon", &PlayerItemHelper::readyIcon, Mark::Required);
    d.Field("selfSprite", &PlayerItemHelper::selfSprite, Mark::Required);
    d.Field("hostSprite", &PlayerItemHelper::hostSprite, Mark::Required);
    d.Field("hostLabel", &PlayerItemHelper::hostLabel, Mark::Required);
    d.Field("kickButton", &PlayerItemHelper::kickButton, Mark::Required);
    d.Field("garageIcon", &PlayerItemHelper::garageIcon, Mark::Required);
    d.Field("settingsIcon", &PlayerItemHelper::settingsIcon, Mark::Required);
    d.Method("KickPlayer", &PlayerItemHelper::KickPlayer);
    d.Method("OnClick", &PlayerItemHelper::OnClick);
}

void PlayerItemHelper::SetData(std::shared_ptr<Player> member) {
    player = std::move(member);
    Username->SetText(player->Username());
    if (const Ref<NameColorer> nameColorer = Username->Get<NameColorer>(); nameColorer && player->User)
        nameColorer->RefreshColor(*player->User);
    selfSprite->SetActive(player->IsMe);
    hostSprite->SetActive(!player->IsMe && player->IsMaster());
    hostLabel->SetActive(player->IsMaster());
    kickButton->SetActive(!player->IsMe && GameHelper::Instance()->GetPlayer()->IsMaster());
    OnFrame();
}

void PlayerItemHelper::OnFrame() {
    if (!player)
        return;
    readyIcon->SetActive(player->DataFlag(RoomKeys::isReadyInLobby));
    garageIcon->SetActive(player->DataFlag("isInGarage"));
    settingsIcon->SetActive(player->IsMaster() && player->DataFlag("isInLobbySettings"));
}

void PlayerItemHelper::OnClick() {
    if (player->User)
        ProfileMenuController::FetchAndShow(player->User->Id);
}

void PlayerItemHelper::KickPlayer() {
    PopupManager::Instance()->ConfirmationPopup(Texts::Of("POPUP_CONTENT_KICK"), Texts::Of("POPUP_TITLE_KICK"),
                                                [id = player->ID](bool confirmed) {
                                                    if (confirmed)
                                                        GameHelper::Instance()->KickPlayer(id);
                                                });
}

void CustomRaceLobbyController::Describe(Description<CustomRaceLobbyController>& d) {
    d.Field("rowTemplate", &CustomRaceLobbyController::rowTemplate, Mark::Required);
    d.Field("contentRoot", &CustomRaceLobbyController::contentRoot, Mark::Required);
    d.Field("loadingIndicator", &CustomRaceLobbyController::loadingIndicator, Mark::Required);
    d.Field("joinedRoot", &CustomRaceLobbyController::joinedRoot, Mark::Required);
    d.Field("roomNameText", &CustomRaceLobbyController::roomNameText, Mark::Required);
    d.Field("playerCountText", &CustomRaceLobbyController::playerCountText, Mark::Required);
    d.Field("settingsText", &CustomRaceLobbyController::settingsText, Mark::Required);
    d.Field("ReadyButton", &CustomRaceLobbyController::ReadyButton, Mark::Required);
    d.Field("playerReadySprite", &CustomRaceLobbyController::playerReadySprite, Mark::Required);
    d.Field("playerNotReadySprite", &CustomRaceLobbyController::playerNotReadySprite, Mark::Required);
    d.Field("readyButtonText", &CustomRaceLobbyController::readyButtonText, Mark::Required);
    d.Field("waitingText", &CustomRaceLobbyController::waitingText, Mark::Required);
    d.Field("track", &CustomRaceLobbyController::track, Mark::Required);
    d.Field("SettingsButton", &CustomRaceLobbyController::SettingsButton, Mark::Required);
    d.Field("garageButton", &CustomRaceLobbyController::garageButton, Mark::Required);
    d.Field("friendInviteButton", &CustomRaceLobbyController::friendInviteButton, Mark::Required);
    d.Field("clanInviteButton", &CustomRaceLobbyController::clanInviteButton, Mark::Required);
    d.Field("clanInvitedMark", &CustomRaceLobbyController::clanInvitedMark, Mark::Required);
    d.Method("OnReadyButton", &CustomRaceLobbyController::OnReadyButton);
    d.Method("InviteClan", &CustomRaceLobbyController::InviteClan);
    d.Method("ShowAlreadyInvitedTooltip", &CustomRaceLobbyController::ShowAlreadyInvitedTooltip);
}

void CustomRaceLobbyController::Open(SelectedRoom room) {
    if (CustomRaceHelper::IsCustomRace)
        GameHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
    selected = std::move(room);
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    if (menu && menu->CurrentMenuState() == Menus::customRaceLobby)
        menu->GetMenuState(Menus::customRaceLobby)->Get<CustomRaceLobbyController>()->OnEnable();
    else
        MenuStateController::OpenMenu(Menus::customRaceLobby);
}

void CustomRaceLobbyController::OnCreate() {
    const auto refresh = [this](const std::shared_ptr<Player>&) { Refresh(); };
    GameHelper::OnPlayerJoined.Add(this, refresh);
    GameHelper::OnPlayerLeft.Add(this, refresh);
    GameHelper::OnRoomDataChanged.Add(this, &CustomRaceLobbyController::Refresh);
    GameHelper::OnJoinedRoom.Add(this, &CustomRaceLobbyController::OnJoinedRoom);
    GameHelper::OnMasterChanged.Add(this, &CustomRaceLobbyController::OnMasterChanged);
}

void CustomRaceLobbyController::OnEnable() {
    GameHelper& game = *GameHelper::Instance();
    if (!game.IsConnected() && !Extensions::IsConnecting(&game.netClient) && !Connect())
        Start(LeaveForLackOfServers());
    Refresh();
}

bool CustomRaceLobbyController::Connect() {
    Json roomData = Json::Object();
    if (selected) {
        Log::Info(fmt::format("Using selected server: {}, room: {}", selected->server.ToString(), selected->room));
        if (!selected->password.empty())
            roomData.Set(RoomKeys::password, selected->password);
    } else if (const ProbedServer* best = ServerHelper::Instance()->BestServer()) {
        Log::Info("Auto select best server...");
        selected = {*best, Codes::NewUuid()};
        // At once, so that the room is never listed without its password.
        roomData = CustomRaceSettingsController::settings.ToRoomData();
    } else {
        Log::Error("best server not found");
        return false;
    }
    const SelectedRoom target = *std::exchange(selected, std::nullopt);
    Log::Info("Custom race connect to " + target.server.ToString());
    CustomRaceHelper::Instance()->Init(target.server, target.room, std::move(roomData));
    return true;
}

Routine CustomRaceLobbyController::LeaveForLackOfServers() {
    co_await Until([] { return !MenuStateController::Instance()->IsChanging(); });
    MenuStateController::Instance()->BackInHierarchy();
    PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_CONTENT_NO_SERVERS"));
}

void CustomRaceLobbyController::OnJoinedRoom() {
    if (!CustomRaceHelper::IsCustomRace)
        return;
    CustomRaceSettingsController::UpdateSettings();
    Refresh();
}

void CustomRaceLobbyController::OnMasterChanged(std::shared_ptr<Player> master) {
    if (IsInRoom() && master && master->IsMe)
        SelectRoomsTrack();
    Refresh();
}

void CustomRaceLobbyController::Refresh() {
    if (!object->ActiveInHierarchy())
        return;
    const bool isInRoom = IsInRoom();
    loadingIndicator->SetActive(!isInRoom);
    joinedRoot->SetActive(isInRoom);
    if (!isInRoom)
        return;
    ShowRoom();
    ShowMembers();
    ShowReadiness();
    ShowClanInvite(ClanChatHelper::Instance()->CustomRaceInviteExists(GameHelper::Instance()->GetRoom()->Name));
}

void CustomRaceLobbyController::ShowRoom() {
    GameHelper& game = *GameHelper::Instance();
    const Room& room = *game.GetRoom();
    const auto settings = CustomRaceSettings::In(room.RoomData);
    roomNameText->SetText(settings.roomName.empty() ? Texts::Of("SETTINGS_CUSTOMRACE_DEFAULT_ROOMNAME")
                                                    : settings.roomName);
    const auto people = std::ssize(room.Clients) - room.BotCount();
    playerCountText->SetText(fmt::format("{}/{}", people, settings.maxPlayers));
    settingsText->SetText(SummaryOf(settings));
    track->Show(settings.isRandomLevel ? nullptr : LevelManager::Instance()->GetLevel(settings.selectedLevel));
    SettingsButton->object->SetActive(game.GetPlayer()->IsMaster());
    friendInviteButton->SetActive(people < settings.maxPlayers);
}

void CustomRaceLobbyController::ShowMembers() {
    Extensions::DestroyChildren(*contentRoot);
    for (const std::shared_ptr<Player>& member : GameHelper::Instance()->GetCurrentRoomPlayers()) {
        if (member->IsBot)
            continue;
        const Ref<SceneObject> row = SceneObject::Create(rowTemplate->object, contentRoot);
        row->Get<PlayerItemHelper>()->SetData(member);
        if (member->IsMaster())
            row->SetSiblingIndex(0);
    }
}

void CustomRaceLobbyController::ShowReadiness() {
    const bool isReady = CustomRaceHelper::IsLocalPlayerReady();
    const bool isAlone = GameHelper::Instance()->GetCurrentRoomPlayers().size() < 2;
    ReadyButton->SetSprite(isReady ? playerReadySprite : playerNotReadySprite);
    readyButtonText->SetText(Texts::Of(isReady ? "BUTTON_CANCEL" : "BUTTON_READY"));
    waitingText->SetText(Texts::Of(isAlone   ? "CUSTOMRACE_UI_NEEDS_RIVAL"
                                   : isReady ? "CUSTOMRACE_UI_WAITING"
                                             : "CUSTOMRACE_UI_GET_READY"));
    garageButton->SetInteractable(!isReady);
    SettingsButton->SetInteractable(!isReady);
}

void CustomRaceLobbyController::SetReady(bool ready) {
    if (!IsInRoom())
        return;
    if (CustomRaceHelper::IsLocalPlayerReady() != ready)
        CustomRaceHelper::SetReady(ready);
    ShowReadiness();
}

void CustomRaceLobbyController::OnPause(bool paused) {
    if (paused)
        SetReady(false);
}

void CustomRaceLobbyController::OnReadyButton() {
    if (!IsInRoom())
        PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_MATCHMAKING_CONNECTIONFAILED"));
    else if (CustomRaceHelper::IsLocalPlayerReady())
        SetReady(false);
    else if (MaintenanceManager::Instance()->CanEnterRaces())
        SetReady(true);
    else
        PopupManager::Instance()->ErrorPopup(Texts::Of("MAINTENANCE_ERROR_DESC"));
}

void CustomRaceLobbyController::ShowClanInvite(bool isInvited) {
    const bool hasClan = User::Me()->HasClan();
    clanInviteButton->SetActive(hasClan && !isInvited);
    clanInvitedMark->SetActive(hasClan && isInvited);
}

void CustomRaceLobbyController::InviteClan() {
    const Room& room = *GameHelper::Instance()->GetRoom();
    ClanChatHelper& chat = *ClanChatHelper::Instance();
    if (!RequireFeature(FeatureToggleType::ClanCustomRaceInvites))
        return;
    if (!chat.IsConnected())
        return ToolTipManager::Instance()->OpenToolTip(Texts::Of("ERRORPOPUP_CONNECTION_FAILED"));
    if (!chat.CustomRaceInviteExists(room.Name))
        chat.SendCustomRaceInvite(room);
    ShowClanInvite(true);
}

void CustomRaceLobbyController::ShowAlreadyInvitedTooltip() {
    ToolTipManager::Instance()->OpenToolTip(Texts::Of("TEAM_ALREADY_INVITED"));
}
