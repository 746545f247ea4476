#include "engine/describe/Types.h"
#include "ui/settings/SettingsManager.h"

void AddUiTypes(Types& types) {
    types.Add<SettingsManager>();
}
