#include "ui/settings/SettingsItemController.h"

#include "backend/data/Shared.h"
#include "backend/data/SharedData.h"
#include "backend/player/User.h"
#include "core/Phrases.h"
#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "social/community/SocialManager.h"
#include "startup/guards/AccountDeleteHelper.h"
#include "ui/popups/PopupManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

constexpr std::string_view communityAction = "discord";

/// Mail programs don't read "+" as a space.
std::string EscapeURL(std::string_view text) {
    std::string escaped;
    for (const char character : Codes::FormEncode(text))
        escaped += character == '+' ? "%20" : std::string(1, character);
    return escaped;
}

std::string ShownNameOf(std::string_view value) {
    const std::string translated = Texts::Of(value);
    return translated.empty() ? std::string(value) : translated;
}

/// What waits there is part of it, until the player has it.
std::string CommunityTitle() {
    return "<sprite=\"discord\" index=0> " +
           (SocialManager::HasJoinedDiscord() ? Texts::Of("SETTINGS_DISCORD") : SocialManager::RewardText());
}

/// The names of what the device lacks for a value, as the player reads them.
std::string MissingFeatures(const Setting& setting, std::size_t index) {
    std::vector<std::string> names;
    if (index < setting.selectionValuesDependsOnFeatures.size())
        for (const std::string& feature : setting.selectionValuesDependsOnFeatures[index])
            if (!feature.empty() && !SettingsManager::DeviceHasFeature(feature))
                names.push_back(Texts::Of("DEVICE_FEATURE_" + feature));
    return Phrases::List(names);
}

} // namespace

void VisualizerSetting::Describe(Description<VisualizerSetting>& d) {
    d.Field("visualizedTargets", &VisualizerSetting::visualizedTargets);
}

void VisualizerSetting::Track(std::string settingID) {
    trackedSetting = std::move(settingID);
    OnSettingChanged(trackedSetting);
}

void VisualizerSetting::OnEnable() {
    SettingsManager::OnSettingChanged.Add(this, &VisualizerSetting::OnSettingChanged);
}

void VisualizerSetting::OnDisable() {
    SettingsManager::OnSettingChanged.Remove(this, &VisualizerSetting::OnSettingChanged);
}

void VisualizerSetting::OnSettingChanged(const std::string& id) {
    const Setting* tracked = id == trackedSetting ? SettingsManager::GetSetting(id) : nullptr;
    if (!tracked || tracked->settingType != Setting::SettingType::SELECTION)
        return;
    for (int index = 0; const Ref<SceneObject>& target : visualizedTargets)
        target->SetActive(index++ == tracked->CurrentSelection());
}

void SettingsItemController::Describe(Description<SettingsItemController>& d) {
    d.Field("header", &SettingsItemController::header);
    d.Field("icon", &SettingsItemController::icon);
    d.Field("value", &SettingsItemController::value);
    d.Field("selectionText", &SettingsItemController::selectionText);
    d.Field("slider", &SettingsItemController::slider);
    d.Field("toggle", &SettingsItemController::toggle);
    d.Field("visualizerSetting", &SettingsItemController::visualizerSetting);
    d.Method("OnToggle", &SettingsItemController::OnToggle);
    d.Method("OnSliderChanged", &SettingsItemController::OnSliderChanged);
    d.Method("OnPreviousButton", &SettingsItemController::OnPreviousButton);
    d.Method("OnNextButton", &SettingsItemController::OnNextButton);
    d.Method("OpenUrl", &SettingsItemController::OpenUrl);
    d.Method("OpenMailUrl", &SettingsItemController::OpenMailUrl);
    d.Method("OpenPopup", &SettingsItemController::OpenPopup);
    d.Method("DoAction", &SettingsItemController::DoAction);
    d.Method("DeleteAccount", &SettingsItemController::DeleteAccount);
}

std::string SettingsItemController::FormatSliderValue(float value, Setting::SliderFormatting format) {
    switch (format) {
    case Setting::SliderFormatting::PERCENTAGE:
        return fmt::format("{}%", RoundToInt(value * 100));
    case Setting::SliderFormatting::INT:
        return std::to_string(RoundToInt(value));
    case Setting::SliderFormatting::FLOAT:
        return Texts::Number(value, 1);
    }
    return fmt::to_string(value);
}

std::string SettingsItemController::GetSupportMailContent() {
    const std::string player = User::Me() ? std::to_string(User::Me()->Id) : "Unknown";
    const std::string body =
        fmt::format("Write your message here. \n---------------- \n"
                    "Game Info (please don't modify, these will help us solve possible issues) \n"
                    "Platform: {} \nPlatform version: {} \nDevice: {} \nVersion: {} \nPlayer ID: {}",
                    Device::Platform(), Device::SystemName(), Device::DeviceName(), Device::AppVersion(), player);
    const std::string* address = Shared::sharedData().Links.Find("SupportEmail");
    return fmt::format("mailto:{}?subject={}&body={}", address ? *address : "",
                       EscapeURL("Vantor Support Request #" + player), EscapeURL(body));
}

void SettingsItemController::InitItem(Ref<Setting> shown) {
    setting = std::move(shown);
    if (header)
        header->SetKey(setting->friendlyName);
    if (setting->settingType == Setting::SettingType::ACTION && setting->RawStringValue() == communityAction)
        header->Get<Text>()->SetText(CommunityTitle());
    if (icon && !setting->icon.empty())
        icon->SetSprite(Assets::Load<Sprite>(setting->icon));
    if (slider) {
        slider->SetRange(setting->SliderMinValue(), setting->SliderMaxValue());
        slider->SetQuietly(setting->SliderValue());
    }
    if (visualizerSetting)
        visualizerSetting->Track(setting->RawStringValue());
    RefreshValues();
}

void SettingsItemController::OnEnable() {
    OnValueChanged.Add(this, &SettingsItemController::RefreshValues);
    RefreshValues();
}

void SettingsItemController::OnDisable() {
    OnValueChanged.Remove(this, &SettingsItemController::RefreshValues);
}

void SettingsItemController::RefreshValues() {
    if (!setting)
        return;
    if (toggle)
        toggle->SetQuietly(setting->ToggleValue());
    if (value)
        value->SetText(FormatSliderValue(setting->SliderValue(), setting->SlidersFormatting()));
    if (selectionText)
        selectionText->SetText(Texts::Upper(ShownNameOf(setting->SelectedValue())));
}

bool SettingsItemController::UpdateSelection(int index) {
    constexpr float readingTime = 5;
    const std::string missing = MissingFeatures(*setting, index);
    if (missing.empty()) {
        setting->SetCurrentSelection(index);
        return true;
    }
    if (const Ref<ToolTipManager>& toolTips = ToolTipManager::Instance())
        toolTips->OpenToolTip(Texts::Format(Texts::Of("TOOLTIP_MISSING_DEVICE_FEATURES"),
                                            ShownNameOf(setting->SelectionValues().at(index)), missing),
                              readingTime);
    return false;
}

void SettingsItemController::Step(int direction) {
    const int index = setting->CurrentSelection() + direction;
    if (index < 0 || index >= std::ssize(setting->SelectionValues()) || !UpdateSelection(index))
        return;
    SettingsManager::UpdateSetting(*setting);
    OnValueChanged.Raise();
}

void SettingsItemController::OnToggle(bool on) {
    setting->SetToggleValue(on);
    SettingsManager::UpdateSetting(*setting);
}

void SettingsItemController::OnSliderChanged(float number) {
    setting->SetSliderValue(number);
    RefreshValues();
    SettingsManager::UpdateSetting(*setting);
}

void SettingsItemController::OpenUrl() {
    Device::OpenUrl(setting->Url);
}

void SettingsItemController::OpenMailUrl(bool useOverrideValues) {
    Device::OpenUrl(useOverrideValues ? GetSupportMailContent() : setting->Url);
}

void SettingsItemController::OpenPopup() {
    PopupManager::Instance()->OpenPopup(setting->PopupName);
}

void SettingsItemController::DoAction() {
    if (setting->RawStringValue() == communityAction)
        SocialManager::Instance()->PressDiscordButton();
}

void SettingsItemController::DeleteAccount() {
    AccountDeleteHelper::StartAccountDeletion();
}
