#pragma once

#include "core/SingletonBehaviour.h"
#include "ui/settings/Setting.h"

/// The player's settings: those of content/Settings/Definitions.json, with the stored values laid over them.
class SettingsManager : public SingletonBehaviour<SettingsManager> {
public:
    /// Null for an unknown id, and where there is no SettingsManager.
    static const Setting* GetSetting(std::string_view id);

    void LoadSettings();

protected:
    void OnAwake() override;

private:
    void LoadSettingOverloads();

    std::vector<Setting> settings;
};
