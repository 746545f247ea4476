#include "ui/settings/SettingsManager.h"

#include "engine/assets/Content.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Settings.h"
#include "engine/input/Input.h"

namespace {

constexpr std::string_view definitionsFile = "Settings/Definitions.json";
constexpr std::string_view storeKey = "GameSettings";

} // namespace

Setting* SettingsManager::GetSetting(std::string_view id) {
    if (Instance())
        for (const Ref<Setting>& setting : Instance()->settings)
            if (setting->settingID == id)
                return setting.Get();
    return nullptr;
}

bool SettingsManager::DeviceHasFeature(std::string_view feature) {
    return feature == EnumName(Setting::RequiredFeature::GYROSCOPE) && Input::HasGyroscope();
}

void SettingsManager::LoadSettings() {
    if (!Content::Exists(definitionsFile))
        return;
    const Json definitions = Content::ReadJson(definitionsFile);
    settings.clear();
    for (const auto& [category, members] : definitions.Members())
        for (const auto& [id, definition] : members.Members())
            if (const Ref<Setting> setting = Setting::FromDefinition(id, category, definition))
                settings.push_back(setting);
    loaded = true;
    LoadSettingOverloads();
}

void SettingsManager::SaveSettings() const {
    if (loaded)
        SaveSettingOverloads();
}

std::vector<Ref<Setting>> SettingsManager::GetSettingsOfCategory(std::string_view category) const {
    std::vector<Ref<Setting>> found = settings;
    std::erase_if(found, [&](const Ref<Setting>& setting) { return setting->category != category; });
    return found;
}

void SettingsManager::LoadSettingOverloads() {
    const std::string text = Settings::Text(storeKey);
    if (text.empty())
        return;
    if (const std::optional<Json> stored = Json::Parse(text, storeKey))
        for (const Ref<Setting>& setting : settings)
            setting->Overlay((*stored)[setting->settingID]);
}

void SettingsManager::SaveSettingOverloads() const {
    Json stored = Json::Object();
    for (const Ref<Setting>& setting : settings)
        stored.Set(setting->settingID, setting->ToStored());
    Settings::Set(storeKey, stored.Text());
    Settings::Save();
}
