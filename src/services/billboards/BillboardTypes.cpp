/*
 * Adds the billboard components to the given `Types`.
 */
#include "engine/describe/Types.h"
#include "services/billboards/AltBillboardAdController.h"
#include "services/billboards/BillboardAdController.h"
#include "services/billboards/BillboardAdHelper.h"
#include "services/billboards/BillboardAdUnit.h"
#include "services/billboards/BillboardOverlayController.h"
#include "services/billboards/TrackAdToggler.h"

void AddBillboardTypes(Types& types) {
    types.Add<AltBillboardAdController>();
    types.Add<BillboardAdController>();
    types.Add<BillboardAdHelper>();
    types.Add<BillboardAdUnit>();
    // Has no include of its own, since it is declared together with `BillboardOverlayController`,
    // which switches it.
    types.Add<BillboardOccluder>();
    types.Add<BillboardOverlayController>();
    types.Add<TrackAdToggler>();
}
