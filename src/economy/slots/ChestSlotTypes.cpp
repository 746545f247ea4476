/*
 * Registers this folder's component types with the engine's type list, RewardHelper among them,
 * which shares its source file with the purchase popup's helper.
 */
#include "economy/slots/ChestSlotManager.h"
#include "economy/slots/ChestSlotVisualHelper.h"
#include "economy/slots/ClockUIRotate.h"
#include "economy/slots/EarlyChestPopup.h"
#include "economy/slots/PurchaseChestPopupHelper.h"
#include "engine/describe/Types.h"

void AddChestSlotTypes(Types& types) {
    types.Add<ChestSlotManager>();
    types.Add<ChestSlotVisualHelper>();
    types.Add<ClockUIRotate>();
    types.Add<EarlyChestPopup>();
    types.Add<PurchaseChestPopupHelper>();
    types.Add<RewardHelper>();
}
