#include "engine/describe/Types.h"
#include "ui/settings/SettingsManager.h"

void AddSettingTypes(Types& types) {
    types.Add<SettingsManager>();
}
