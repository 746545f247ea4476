#pragma once

#include "core/SingletonBehaviour.h"
#include "ui/settings/Setting.h"

/// The player's settings: those of content/Settings/Definitions.json, with the stored values laid over them.
class SettingsManager : public SingletonBehaviour<SettingsManager> {
public:
    /// Tells the setting's id.
    static inline Event<std::string> OnSettingChanged;

    /// Null for an unknown id, and where there is no SettingsManager. It holds until the next load.
    static Setting* GetSetting(std::string_view id);
    /// Makes known that a setting has been given another value.
    static void UpdateSetting(const Setting& setting) { OnSettingChanged.Raise(setting.settingID); }
    static bool DeviceHasFeature(std::string_view feature);

    /// Makes all settings anew; values that weren't saved are gone.
    void LoadSettings();
    void SaveSettings() const;
    bool SettingsLoaded() const { return loaded; }
    std::vector<Ref<Setting>> GetSettingsOfCategory(std::string_view category) const;

protected:
    void OnAwake() override { LoadSettings(); }

private:
    void LoadSettingOverloads();
    void SaveSettingOverloads() const;

    std::vector<Ref<Setting>> settings;
    bool loaded = false;
};
