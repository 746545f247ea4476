#include "economy/purchase/KartPartCounter.h"
#include "economy/purchase/PartDisplayController.h"
#include "economy/purchase/PurchasePopupHelper.h"
#include "economy/purchase/PurchaseSkinHelper.h"
#include "engine/describe/Types.h"

void AddPurchaseTypes(Types& types) {
    types.Add<KartPartCounter>();
    types.Add<PartDisplayController>();
    types.Add<PartDisplayItem>();
    types.Add<PurchasePopupHelper>();
    types.Add<PurchaseSkinHelper>();
}
