#include "ui/settings/SettingsApplyController.h"

#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/documents/Texts.h"
#include "engine/input/Input.h"
#include "net/transport/NetUtils.h"
#include "presentation/sound/MusicManager.h"
#include "presentation/sound/SoundManager.h"
#include "ui/settings/SettingsItemController.h"
#include "ui/settings/SettingsManager.h"

namespace {

constexpr int targetFrameRate = 60;

void ApplyMasterVolume(const Setting& setting) {
    SoundManager::masterVolume = setting.SliderValue();
    SoundManager::Instance()->OnVolumeChanged();
    MusicManager::Instance()->OnVolumeChanged();
}

void ApplySoundVolume(const Setting& setting) {
    SoundManager::Instance()->SetSoundVolume(setting.SliderValue());
    SoundManager::Instance()->OnVolumeChanged();
}

void ApplyMusicVolume(const Setting& setting) {
    MusicManager::Instance()->SetMusicVolume(setting.SliderValue());
    MusicManager::Instance()->OnVolumeChanged();
}

void ApplyResolution(const Setting& setting) {
    Log::Info("update resolution");
    const float share = setting.IsSelected("LOW")      ? 0.25f
                        : setting.IsSelected("MEDIUM") ? 0.5f
                        : setting.IsSelected("HIGH")   ? 0.75f
                                                       : 1;
    const Vec2 size = Screen::NativeSize() * share;
    Screen::SetResolution(static_cast<int>(size.x), static_cast<int>(size.y));
}

/// "EN" is "en", and "pt-br" is "pt-BR".
void ApplyLanguage(const Setting& setting) {
    const std::string_view value = setting.SelectedValue();
    Texts::SetLanguage(Texts::Lower(value.substr(0, 2)) + (value.size() > 2 ? Texts::Upper(value.substr(2, 3)) : ""));
    NetUtils::RefreshLocalization();
}

void ApplyAntiAliasing(const Setting& setting) {
    Screen::SetMultisampling(setting.ToggleValue() ? 2 : 0);
}

void ApplyTextureQuality(const Setting& setting) {
    constexpr std::pair<std::string_view, int> halvingsByQuality[] = {{"LOW", 2}, {"MEDIUM", 1}, {"HIGH", 0}};
    for (const auto& [quality, halvings] : halvingsByQuality)
        if (setting.IsSelected(quality))
            Screen::SetTextureHalvings(halvings);
}

void ApplyFullScreen(const Setting& setting) {
    if (setting.ToggleValue() != Screen::IsFull())
        Screen::SetFull(setting.ToggleValue());
}

constexpr std::pair<std::string_view, void (*)(const Setting&)> settingEffects[] = {
    {"MASTER_VOLUME", ApplyMasterVolume},     {"SFX_VOLUME", ApplySoundVolume}, {"MUSIC_VOLUME", ApplyMusicVolume},
    {"RESOLUTION", ApplyResolution},          {"LANGUAGE", ApplyLanguage},      {"ANTI_ALIASING", ApplyAntiAliasing},
    {"TEXTURE_QUALITY", ApplyTextureQuality}, {"FULL_SCREEN", ApplyFullScreen}};

} // namespace

void SettingsApplyController::OnAwake() {
    Device::runsInBackground = true;
    Screen::SetFrameRate(targetFrameRate);
    for (const auto& [id, effect] : settingEffects)
        Apply(std::string(id));
    SettingsManager::OnSettingChanged.Add(this, &SettingsApplyController::Apply);
}

void SettingsApplyController::OnFrame() {
    Setting* const fullScreen = Input::KeyPressed(Key::F11) ? SettingsManager::GetSetting("FULL_SCREEN") : nullptr;
    if (!fullScreen)
        return;
    fullScreen->SetToggleValue(!fullScreen->ToggleValue());
    SettingsManager::UpdateSetting(*fullScreen);
    SettingsManager::Instance()->SaveSettings();
    SettingsItemController::OnValueChanged.Raise();
}

void SettingsApplyController::Apply(const std::string& id) {
    if (const Setting* setting = SettingsManager::GetSetting(id))
        for (const auto& [affected, effect] : settingEffects)
            if (affected == id)
                effect(*setting);
    OnSettingsApplied.Raise(id);
}
