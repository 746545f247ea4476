#include "engine/describe/Types.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuickRaceMenu.h"

void AddMenuTypes(Types& types) {
    types.Add<MenuStateController>();
    types.Add<QuickRaceMenu>();
}
