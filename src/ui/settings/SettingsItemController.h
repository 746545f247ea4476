#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "ui/settings/Setting.h"

class Image;
class LocalizedText;
class Slider;
class Text;
class Toggle;

/// Shows, of its targets, the one at the index that a selection has.
class VisualizerSetting : public Component {
public:
    static void Describe(Description<VisualizerSetting>& d);

    void Track(std::string settingID);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnSettingChanged(const std::string& id);

    std::vector<Ref<SceneObject>> visualizedTargets;
    std::string trackedSetting;
};

/// One row of the options. It has the links that its kind of setting needs.
class SettingsItemController : public Component {
public:
    /// A selection has changed. The others show theirs again, since it may have been the language.
    static inline Event<> OnValueChanged;

    static void Describe(Description<SettingsItemController>& d);
    static std::string FormatSliderValue(float value, Setting::SliderFormatting format);
    /// A mail to the support team that tells the player's id and machine.
    static std::string GetSupportMailContent();

    void InitItem(Ref<Setting> shown);
    const Ref<Setting>& CurrentSetting() const { return setting; }

    void OnEnable() override;
    void OnDisable() override;

private:
    /// False if the device can't do what the value needs.
    bool UpdateSelection(int index);
    void Step(int direction);
    void RefreshValues();

    void OnToggle(bool on);
    void OnSliderChanged(float number);
    void OnPreviousButton() { Step(-1); }
    void OnNextButton() { Step(1); }
    void OpenUrl();
    void OpenMailUrl(bool useOverrideValues);
    void OpenPopup();
    void DoAction();
    void DeleteAccount();

    Ref<LocalizedText> header;
    Ref<Image> icon;
    Ref<Text> value, selectionText;
    Ref<Slider> slider;
    Ref<Toggle> toggle;
    Ref<VisualizerSetting> visualizerSetting;

    Ref<Setting> setting;
};
