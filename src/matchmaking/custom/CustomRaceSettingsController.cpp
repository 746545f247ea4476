#include "matchmaking/custom/CustomRaceSettingsController.h"

#include "core/Menus.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/math/Math.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "net/game/GameHelper.h"
#include "race/core/LevelManager.h"
#include "social/textfilter/CheckBadWords.h"
#include "ui/menu/MenuStateController.h"
#include "ui/settings/SettingRows.h"
#include "weapons/core/WeaponManager.h"

namespace {

void NoteChosenTrack(CustomRaceSettings& settings) {
    settings.isRandomLevel = LevelManager::Instance()->IsRandomLevel();
    settings.selectedLevel = LevelManager::Instance()->SelectedLevelId();
}

} // namespace

void CustomRaceSettingsController::Describe(Description<CustomRaceSettingsController>& d) {
    d.Field("roomNameInput", &CustomRaceSettingsController::roomNameInput, Mark::Required);
    d.Field("passwordInput", &CustomRaceSettingsController::passwordInput, Mark::Required);
    d.Field("maxPlayersSlider", &CustomRaceSettingsController::maxPlayersSlider, Mark::Required);
    d.Field("lapCountSlider", &CustomRaceSettingsController::lapCountSlider, Mark::Required);
    d.Field("weaponsModeSelection", &CustomRaceSettingsController::weaponsModeSelection, Mark::Required);
    d.Field("flippedTracksSelection", &CustomRaceSettingsController::flippedTracksSelection, Mark::Required);
    d.Field("botToggle", &CustomRaceSettingsController::botToggle, Mark::Required);
    d.Field("checkBadWords", &CustomRaceSettingsController::checkBadWords, Mark::Required);
    d.Method("OnConfirm", &CustomRaceSettingsController::OnConfirm);
    d.Method("OnMaxPlayersChanged", &CustomRaceSettingsController::OnMaxPlayersChanged);
    d.Method("OnLapCountChanged", &CustomRaceSettingsController::OnLapCountChanged);
    d.Method("OnItemModeChanged", &CustomRaceSettingsController::OnItemModeChanged);
    d.Method("OnFlippedTrackModeChanged", &CustomRaceSettingsController::OnFlippedTrackModeChanged);
    d.Method("OnRoomNameChanged", &CustomRaceSettingsController::OnRoomNameChanged);
    d.Method("OnPasswordChanged", &CustomRaceSettingsController::OnPasswordChanged);
    d.Method("OnBotsChanged", &CustomRaceSettingsController::OnBotsChanged);
}

void CustomRaceSettingsController::OnCreate() {
    MenuStateController::OnBeforeMenuStateChanged.Add(this, &CustomRaceSettingsController::OnMenuStateChanging);
    values = settings;
}

void CustomRaceSettingsController::OnMenuStateChanging(std::string next, std::string) {
    inLevelSelect = next == "LEVEL_SELECT";
}

void CustomRaceSettingsController::OnEnable() {
    GameHelper& game = *GameHelper::Instance();
    if (std::exchange(game.useDefaultSettings, false))
        values = {};
    Get<MenuStateItem>()->previousID = game.IsConnected() ? Menus::customRaceLobby : Menus::customRace;
    if (!oldSettings) {
        if (game.IsConnected())
            values = CustomRaceSettings::In(game.GetRoom()->RoomData);
        oldSettings = values;
        NoteChosenTrack(*oldSettings);
    }
    ShowValues();
}

void CustomRaceSettingsController::ShowValues() {
    // A control that is being set up tells of what it passes through.
    const CustomRaceSettings shown = values;
    roomNameInput->SetQuietly(shown.roomName);
    passwordInput->SetQuietly(shown.password);
    botToggle->SetOn(shown.botsEnabled);
    maxPlayersSlider->Init(Texts::Of("SETTINGS_CUSTOMRACE_MAXPLAYERS"), CustomRaceSettings::fewestPlayers,
                           CustomRaceSettings::mostPlayers, static_cast<float>(shown.maxPlayers), true);
    lapCountSlider->Init(Texts::Of("SETTINGS_CUSTOMRACE_LAPCOUNT"), 1, CustomRaceSettings::mostLaps,
                         static_cast<float>(shown.lapCount), true);
    weaponsModeSelection->Init(Texts::Of("SETTINGS_CUSTOMRACE_ITEMMODE"), WeaponManager::Instance()->GetItemModeNames(),
                               shown.itemMode);
    flippedTracksSelection->Init(
        Texts::Of("TITLE_LEVEL_FLIPPED_TRACK"),
        {Texts::Of("BUTTON_NO"), Texts::Of("BUTTON_YES"), Texts::Of("SETTINGS_CUSTOMRACE_RANDOM")}, shown.mirroredMode);
    values = shown;
}

// Bots give up their seats, so only the people in the room set a least number.
void CustomRaceSettingsController::OnMaxPlayersChanged(float count) {
    values.maxPlayers = RoundToInt(count);
    GameHelper& game = *GameHelper::Instance();
    const int people = static_cast<int>(game.GetCurrentRoomPlayers().size()) - game.GetRoom()->BotCount();
    if (game.IsConnected() && values.maxPlayers < people && people <= CustomRaceSettings::mostPlayers) {
        values.maxPlayers = people;
        ShowValues();
    }
}

void CustomRaceSettingsController::OnLapCountChanged(float count) {
    values.lapCount = RoundToInt(count);
}

void CustomRaceSettingsController::OnConfirm() {
    oldSettings.reset();
    LevelManager::Instance()->RandomizeLevel();
    NoteChosenTrack(values);
    values.roomName = checkBadWords->CensorBadWord(values.roomName);
    values.isRandomMirrored = values.mirroredMode == CustomRaceSettings::atRandom;
    settings = values;
    if (settings.roomName.empty())
        settings.roomName = Texts::Of("SETTINGS_CUSTOMRACE_DEFAULT_ROOMNAME");
    UpdateSettings();
    CustomRaceHelper::Instance()->CheckBackendConnection();
    MenuStateController::OpenMenu(Menus::customRaceLobby);
}

void CustomRaceSettingsController::OnDisable() {
    if (inLevelSelect || !oldSettings)
        return;
    values = *std::exchange(oldSettings, std::nullopt);
    if (const Ref<LevelManager>& levels = LevelManager::Instance(); levels && values.isRandomLevel)
        levels->SelectRandomLevel();
    else if (levels)
        levels->SelectLevel(values.selectedLevel);
}

void CustomRaceSettingsController::UpdateSettings() {
    GameHelper& game = *GameHelper::Instance();
    if (!game.IsMultiplayerRoom() || !game.GetPlayer()->IsMaster())
        return;
    const Json roomData = settings.ToRoomData();
    for (const auto& [key, value] : roomData.Members())
        game.GetRoom()->RoomData.Set(key, value);
    game.UpdateRoomData();
    CustomRaceHelper::DrawWhatIsRandom();
}
