#include "engine/describe/Types.h"
#include "weapons/pickups/ClockItemController.h"
#include "weapons/pickups/CoinController.h"
#include "weapons/pickups/SceneItemManager.h"

void AddPickUpTypes(Types& types) {
    types.Add<ClockItemController>();
    types.Add<CoinController>();
    types.Add<SceneItemManager>();
}
