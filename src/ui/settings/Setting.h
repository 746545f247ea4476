#pragma once

#include <string>
#include <string_view>
#include <vector>

class Json;

/// One of the player's settings with its current value. Asked for a value of another kind than its own, it gives a
/// neutral one.
class Setting {
public:
    enum class SettingType { SLIDER, SELECTION, TOGGLE };

    Setting(std::string id, const Json& definition);

    /// Takes the player's value from a stored entry, if it holds one that fits.
    void Overlay(const Json& stored);

    float SliderValue() const { return sliderValue; }
    bool ToggleValue() const { return toggleValue; }
    int CurrentSelection() const { return currentSelection; }
    const std::vector<std::string>& SelectionValues() const { return selectionValues; }
    bool IsSelected(std::string_view option) const;

    std::string settingID;
    SettingType settingType;

private:
    float sliderValue = 0;
    bool toggleValue = false;
    int currentSelection = -1;
    std::vector<std::string> selectionValues;
};
