/*
 * Registers the garage's kart components with the engine's list of types.
 */
#include "engine/describe/Types.h"
#include "garage/karts/DecalMouseController.h"
#include "garage/karts/GarageKartController.h"
#include "garage/karts/GarageMenuController.h"
#include "garage/karts/KartItemHelper.h"
#include "garage/karts/KartSelector.h"
#include "garage/karts/KartSkinMenuController.h"

// `DecalTabGroup` and `KartDisplay` have no headers of their own: they are declared beside
// `DecalMouseController` and `GarageKartController`.
void AddGarageKartTypes(Types& types) {
    types.Add<DecalMouseController>();
    types.Add<DecalTabGroup>();
    types.Add<GarageKartController>();
    types.Add<GarageMenuController>();
    types.Add<KartDisplay>();
    types.Add<KartItemHelper>();
    types.Add<KartSelector>();
    types.Add<KartSkinMenuController>();
}
