#pragma once

#include "engine/scene/Component.h"
#include "ui/settings/Setting.h"

#include <map>

class SettingsItemController;
class SlotContainer;

/// The options: at each opening it builds a row for every setting, category by category.
class OptionsMenuController : public Component {
public:
    static void Describe(Description<OptionsMenuController>& d);
    static bool ShouldConditionalSettingBeHidden(const Setting& setting);

    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    void CreateSettingCategory(const std::string& category);
    Ref<SettingsItemController> RowTemplateFor(const Setting& setting, bool inTwoColumns) const;
    /// Empty if there is nothing to show.
    Ref<SceneObject> CreateRow(const Ref<Setting>& setting, const Ref<SettingsItemController>& rowTemplate);
    void AddSocialButtons(const Setting& setting, SceneObject& row) const;
    void OnSettingChanged(const std::string& id);
    void UpdateConditionalSettings(const std::string& id);
    void Save();

    std::vector<std::string> categories;
    Ref<SceneObject> contentRoot;
    Ref<SlotContainer> defaultContainer, gridContainer, twoColumnContainer;
    /// A type that isn't here gets no row.
    std::map<Setting::SettingType, Ref<SettingsItemController>> rowTemplates;
    Ref<SettingsItemController> multiLineSelection;

    std::vector<Ref<SceneObject>> clearItems;
    std::vector<Ref<SettingsItemController>> conditionalItems;
    bool hasUnsavedChange = false;
};
