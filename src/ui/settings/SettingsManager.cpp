#include "ui/settings/SettingsManager.h"

#include "engine/assets/Content.h"
#include "engine/documents/Settings.h"

#include <algorithm>

const Setting* SettingsManager::GetSetting(std::string_view id) {
    if (!Instance())
        return nullptr;
    const std::vector<Setting>& settings = Instance()->settings;
    const auto found = std::ranges::find(settings, id, &Setting::settingID);
    return found == settings.end() ? nullptr : &*found;
}

void SettingsManager::OnAwake() {
    LoadSettings();
}

void SettingsManager::LoadSettings() {
    settings.clear();
    const Json definitions = Content::ReadJson("Settings/Definitions.json");
    for (const JsonMember& category : definitions.Members())
        for (const JsonMember& definition : category.value.Members())
            settings.emplace_back(definition.name, definition.value);
    LoadSettingOverloads();
}

void SettingsManager::LoadSettingOverloads() {
    const std::string text = Settings::Text("GameSettings", "");
    if (text.empty())
        return;
    if (const std::optional<Json> stored = Json::Parse(text, "GameSettings"))
        for (Setting& setting : settings)
            setting.Overlay((*stored)[setting.settingID]);
}
