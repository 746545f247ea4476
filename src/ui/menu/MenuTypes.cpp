#include "engine/describe/Types.h"
#include "ui/menu/FeatureLinks.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/MenuStateItem.h"
#include "ui/menu/NeedsTemplate.h"
#include "ui/menu/PopupLinks.h"
#include "ui/menu/TabController.h"
#include "ui/menu/TabGroup.h"
#include "ui/menu/TopBarController.h"

void AddMenuTypes(Types& types) {
    types.Add<ClosePopup>();
    types.Add<MenuLink>();
    types.Add<MenuLinkWithFeatureToggle>();
    types.Add<MenuStateController>();
    types.Add<MenuStateItem>();
    types.Add<NeedsTemplate>();
    types.Add<OpenPopup>();
    types.Add<OpenPopupWithFeatureToggle>();
    types.Add<TabButton>();
    types.Add<TabController>();
    types.Add<TabGroup>();
    types.Add<TabItemController>();
    types.Add<TopBarController>();
}
