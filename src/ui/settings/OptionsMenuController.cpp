/*
 * Builds the options screen afresh at each opening and keeps it in step with the settings while it
 * is open. Enabling clears the old containers, reloads the settings and makes one container for
 * each category that has rows. A changed setting then marks the state as unsaved and shows or
 * hides the rows that depend on it. Writing is left to the late frame or to the closing of the
 * screen.
 */
#include "ui/settings/OptionsMenuController.h"

#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/input/Input.h"
#include "garage/SlotContainer.h"
#include "services/platform/Services.h"
#include "services/platform/TrackingPermission.h"
#include "ui/settings/SettingsItemController.h"
#include "ui/settings/SettingsManager.h"

#include <algorithm>

namespace {

using SettingType = Setting::SettingType;

// A setting that names no features passes, since all_of is true for an empty list.
bool IsAvailableHere(const Setting& setting) {
    if (std::ranges::all_of(setting.dependsOnFeatures, SettingsManager::DeviceHasFeature))
        return true;
    Log::Info(fmt::format("Setting {} not available, it needs features not on this device.", setting.settingID));
    return false;
}

} // namespace

void OptionsMenuController::Describe(Description<OptionsMenuController>& d) {
    d.Field("categories", &OptionsMenuController::categories);
    d.Field("contentRoot", &OptionsMenuController::contentRoot, Mark::Required);
    d.Field("defaultContainer", &OptionsMenuController::defaultContainer, Mark::Required);
    d.Field("gridContainer", &OptionsMenuController::gridContainer, Mark::Required);
    d.Field("twoColumnContainer", &OptionsMenuController::twoColumnContainer, Mark::Required);
    d.Field("rowTemplates", &OptionsMenuController::rowTemplates);
    d.Field("multiLineSelection", &OptionsMenuController::multiLineSelection, Mark::Required);
}

// Decides from the other setting's current value, and is used both when a row is made and after
// each change. A selection must have one of the listed values, so an empty list hides the row.
bool OptionsMenuController::ShouldConditionalSettingBeHidden(const Setting& setting) {
    const Setting* other = SettingsManager::GetSetting(setting.dependsOnSetting);
    const std::vector<std::string>& values = setting.dependsOnSettingValues;
    if (other && other->settingType == SettingType::SELECTION)
        return std::ranges::find(values, other->SelectedValue()) == values.end();
    // For a toggle just the first value counts. With "true" the row is hidden while the toggle is
    // off, and with "false" while it is on.
    if (other && other->settingType == SettingType::TOGGLE && !values.empty())
        return EqualsIgnoringCase(values.front(), "true") != other->ToggleValue();
    // An unknown setting, or one of another kind, hides nothing.
    return false;
}

void OptionsMenuController::OnEnable() {
    SettingsManager::OnSettingChanged.Add(this, &OptionsMenuController::OnSettingChanged);
    for (const Ref<SceneObject>& item : std::exchange(clearItems, {})) {
        item->SetActive(false);
        item->Destroy();
    }
    // These items belong to the rows just destroyed, so they must go before
    // UpdateConditionalSettings can run over them.
    conditionalItems.clear();
    // Which links there are depends on the game data, which may have come since the start.
    SettingsManager::Instance()->LoadSettings();
    for (const std::string& category : categories)
        CreateSettingCategory(category);
}

void OptionsMenuController::OnLateFrame() {
    // A change must outlast a kill while the options are open, but a dragged slider needn't write in every frame.
    if (hasUnsavedChange && !Input::Primary().held)
        Save();
}

void OptionsMenuController::OnDisable() {
    SettingsManager::OnSettingChanged.Remove(this, &OptionsMenuController::OnSettingChanged);
    // Saves whether or not a change is marked, so one made while the pointer is still held isn't
    // lost on closing.
    Save();
}

// Goes through the category once, choosing the layout and making rows in the same pass. A layout
// entry therefore affects the row templates of the settings after it, while the container uses the
// layout that was set last.
void OptionsMenuController::CreateSettingCategory(const std::string& category) {
    Ref<SlotContainer> containerTemplate = defaultContainer;
    std::vector<Ref<SceneObject>> rows;
    for (const Ref<Setting>& setting : SettingsManager::Instance()->GetSettingsOfCategory(category)) {
        if (!IsAvailableHere(*setting))
            continue;
        if (setting->settingType == SettingType::CONTAINER_TYPE && setting->RawStringValue() == "GRID")
            containerTemplate = gridContainer;
        if (setting->settingType == SettingType::CONTAINER_TYPE && setting->RawStringValue() == "COLUMN_2")
            containerTemplate = twoColumnContainer;
        if (const auto rowTemplate = RowTemplateFor(*setting, containerTemplate == twoColumnContainer))
            if (const Ref<SceneObject> row = CreateRow(setting, rowTemplate))
                rows.push_back(row);
    }
    // Without rows there is no container either, so no lone title appears.
    if (rows.empty())
        return;
    const Ref<SceneObject> container = SceneObject::Create(containerTemplate->object, contentRoot);
    container->Get<SlotContainer>()->SetContentLocalized("SETTINGS_TITLE_" + category, rows);
    clearItems.push_back(container);
}

// Picks the row's template; an empty result means that the setting gets no row. The special cases
// come before the map, because they overrule what it holds for the type.
Ref<SettingsItemController> OptionsMenuController::RowTemplateFor(const Setting& setting, bool inTwoColumns) const {
    const SettingType type = setting.settingType;
    if (type == SettingType::SELECTION && inTwoColumns)
        return multiLineSelection;
    if (type == SettingType::POPUP_NOT_IOS14 && Services::trackingPermission->Status())
        return {};
    if (type == SettingType::VISUALIZER && setting.RawStringValue() != "CONTROL_TYPE")
        return {};
    const auto found = rowTemplates.find(type);
    return found == rowTemplates.end() ? nullptr : found->second;
}

Ref<SceneObject> OptionsMenuController::CreateRow(const Ref<Setting>& setting,
                                                  const Ref<SettingsItemController>& rowTemplate) {
    const Ref<SceneObject> row = SceneObject::Create(rowTemplate->object, contentRoot);
    const Ref<SettingsItemController> item = row->Get<SettingsItemController>();
    row->name = setting->settingID;
    item->InitItem(setting);
    AddSocialButtons(*setting, *row);
    // Social buttons are the row's children, so this check must follow AddSocialButtons. It counts
    // all children: a template with a child of its own would never look empty. Returning here also
    // keeps the destroyed row out of conditionalItems.
    if (setting->settingType == SettingType::MULTIBUTTON && row->ChildCount() == 0) {
        Log::Info("No children for multibutton. Destroying multibutton.");
        row->Destroy();
        return {};
    }
    if (!setting->dependsOnSetting.empty()) {
        conditionalItems.push_back(item);
        row->SetActive(!ShouldConditionalSettingBeHidden(*setting));
    }
    return row;
}

void OptionsMenuController::AddSocialButtons(const Setting& setting, SceneObject& row) const {
    for (const auto& [typeName, button] : setting.socialMedias) {
        // The type comes from the stored name, because ReadSocialButtons has turned the button's
        // own type into BUTTON.
        const SettingType type = Read<SettingType>(typeName);
        // Relies on FACEBOOK, INSTAGRAM, TWITTER and DISCORD standing together in the enum. MAIL
        // comes before them and is logged as an error. For the four accepted types rowTemplates
        // must have an entry, as at() throws without one.
        if (type < SettingType::FACEBOOK || type > SettingType::DISCORD)
            Log::Error("SETTINGS: Did not find social media that matches key: " + typeName);
        else
            SceneObject::Create(rowTemplates.at(type)->object, &row)->Get<SettingsItemController>()->InitItem(button);
    }
}

void OptionsMenuController::OnSettingChanged(const std::string& id) {
    // Just marks the change; OnLateFrame writes it once the pointer is released, so a long drag
    // ends in one save.
    hasUnsavedChange = true;
    UpdateConditionalSettings(id);
}

void OptionsMenuController::UpdateConditionalSettings(const std::string& id) {
    // Looks one step far: rows that depend on this very setting are updated, but not those that
    // depend on them in turn.
    for (const Ref<SettingsItemController>& item : conditionalItems)
        if (item->CurrentSetting()->dependsOnSetting == id)
            item->object->SetActive(!ShouldConditionalSettingBeHidden(*item->CurrentSetting()));
}

void OptionsMenuController::Save() {
    hasUnsavedChange = false;
    if (const Ref<SettingsManager>& settings = SettingsManager::Instance())
        settings->SaveSettings();
}
