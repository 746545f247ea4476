#include "engine/describe/Types.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/MenuStateItem.h"
#include "ui/menu/QuickRaceMenu.h"
#include "ui/menu/TabController.h"

void AddMenuTypes(Types& types) {
    types.Add<MenuLink>();
    types.Add<MenuStateController>();
    types.Add<MenuStateItem>();
    types.Add<QuickRaceMenu>();
    types.Add<TabController>();
    types.Add<TabItemController>();
}
