#include "engine/describe/Types.h"
#include "ui/settings/OptionsMenuController.h"
#include "ui/settings/SettingRows.h"
#include "ui/settings/SettingsApplyController.h"
#include "ui/settings/SettingsItemController.h"
#include "ui/settings/SettingsManager.h"

void AddSettingTypes(Types& types) {
    types.Add<InputSettingController>();
    types.Add<OptionsMenuController>();
    types.Add<SelectionSettingController>();
    types.Add<SettingsApplyController>();
    types.Add<SettingsItemController>();
    types.Add<SettingsManager>();
    types.Add<SliderSettingController>();
    types.Add<VisualizerSetting>();
}
