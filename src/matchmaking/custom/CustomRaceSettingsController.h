#pragma once

#include "engine/scene/Component.h"
#include "matchmaking/custom/CustomRaceSettings.h"

#include <optional>

class CheckBadWords;
class SelectionSettingController;
class SliderSettingController;
class TextInput;
class Toggle;

/// The screen on which a host sets a custom race up, or changes it. Leaving it any other way than by its button undoes
/// the visit, the choice of the track included.
class CustomRaceSettingsController : public Component {
public:
    /// What was confirmed last; a new room begins with it.
    static inline CustomRaceSettings settings;

    static void Describe(Description<CustomRaceSettingsController>& d);
    /// Writes `settings` into the room, if the player is its master.
    static void UpdateSettings();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnConfirm();

private:
    void ShowValues();
    void OnMenuStateChanging(std::string next, std::string previous);
    void OnMaxPlayersChanged(float count);
    void OnLapCountChanged(float count);
    void OnItemModeChanged(int mode) { values.itemMode = mode; }
    void OnFlippedTrackModeChanged(int mode) { values.mirroredMode = mode; }
    void OnRoomNameChanged(std::string name) { values.roomName = std::move(name); }
    void OnPasswordChanged(std::string password) { values.password = std::move(password); }
    void OnBotsChanged(bool enabled) { values.botsEnabled = enabled; }

    Ref<TextInput> roomNameInput, passwordInput;
    Ref<SliderSettingController> maxPlayersSlider, lapCountSlider;
    Ref<SelectionSettingController> weaponsModeSelection, flippedTracksSelection;
    Ref<Toggle> botToggle;
    Ref<CheckBadWords> checkBadWords;

    CustomRaceSettings values;
    /// As the visit found them; nothing between visits. Choosing a track is part of the visit.
    std::optional<CustomRaceSettings> oldSettings;
    bool inLevelSelect = false;
};
