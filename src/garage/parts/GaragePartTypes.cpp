/*
 * Registers the component types of the garage's parts in one call, among them PartSlot, which is
 * declared beside GarageEquippedPartsHelper and so has no include of its own.
 */
#include "engine/describe/Types.h"
#include "garage/parts/GarageAnimatedHoldButton.h"
#include "garage/parts/GarageEquippedPartsHelper.h"
#include "garage/parts/PartSelectController.h"
#include "garage/parts/UpgradeButtonController.h"
#include "garage/parts/UpgradeIndicator.h"
#include "garage/parts/UpgradeMenuController.h"
#include "garage/parts/UpgradePopupHelper.h"

void AddGaragePartTypes(Types& types) {
    types.Add<GarageAnimatedHoldButton>();
    types.Add<GarageEquippedPartsHelper>();
    types.Add<PartSelectController>();
    types.Add<PartSlot>();
    types.Add<UpgradeButtonController>();
    types.Add<UpgradeIndicator>();
    types.Add<UpgradeMenuController>();
    types.Add<UpgradePopupHelper>();
}
