#include "engine/describe/Types.h"
#include "garage/panels/GarageKartInfoHelper.h"
#include "garage/panels/GarageTabGroup.h"
#include "garage/panels/KartLevelPopupHelper.h"
#include "garage/panels/KartPanelController.h"
#include "garage/panels/KartUnlockMenuController.h"
#include "garage/panels/StatsViewController.h"
#include "garage/panels/UpgradeKartPopupHelper.h"

void AddGaragePanelTypes(Types& types) {
    types.Add<GarageKartInfoHelper>();
    types.Add<GarageTabGroup>();
    types.Add<KartInfoController>();
    types.Add<KartLevelPopupHelper>();
    types.Add<KartPanelController>();
    types.Add<KartUnlockMenuController>();
    types.Add<StatGains>();
    types.Add<StatsItem>();
    types.Add<StatsViewController>();
    types.Add<UpgradeKartPopupHelper>();
}
