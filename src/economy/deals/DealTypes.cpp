#include "economy/deals/DailyDealButton.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/deals/FreeIndicator.h"
#include "engine/describe/Types.h"

void AddDealTypes(Types& types) {
    types.Add<DailyDealButton>();
    types.Add<DailyDealManager>();
    types.Add<FreeIndicator>();
}
