#include "ui/settings/Setting.h"

#include "engine/describe/Description.h"

Setting::Setting(std::string id, const Json& definition)
    : settingID(std::move(id)), settingType(Read<SettingType>(definition["settingType"])) {
    switch (settingType) {
    case SettingType::SLIDER:
        sliderValue = definition.Get<float>("defaultValue");
        break;
    case SettingType::SELECTION:
        selectionValues = Read<std::vector<std::string>>(definition["selectionValues"]);
        currentSelection = definition.Get<int>("defaultValue");
        break;
    case SettingType::TOGGLE:
        toggleValue = definition.Get<bool>("defaultValue");
        break;
    }
}

void Setting::Overlay(const Json& stored) {
    if (const Json& value = stored["sliderValue"]; settingType == SettingType::SLIDER && value.IsNumber())
        sliderValue = value.As<float>();
    if (const Json& value = stored["toggleValue"]; settingType == SettingType::TOGGLE && value.IsBool())
        toggleValue = value.AsBool();
    // Others use the selection as an index.
    if (const Json& value = stored["selectionValue"];
        value.IsNumber() && value.AsDouble() >= 0 && value.AsDouble() < static_cast<double>(selectionValues.size()))
        currentSelection = static_cast<int>(value.AsDouble());
}

bool Setting::IsSelected(std::string_view option) const {
    return currentSelection >= 0 && currentSelection < std::ssize(selectionValues) &&
           selectionValues[static_cast<std::size_t>(currentSelection)] == option;
}
