/*
 * Registers the component types of the pick-ups, among them KartEventCollectableController, which
 * shares a header with the token it collects. FlyingCollectable isn't added: its RespawnSeconds is
 * pure virtual, so no object of that type can be made, and derived types bring in its fields
 * through Base.
 */
#include "engine/describe/Types.h"
#include "weapons/pickups/ClockItemController.h"
#include "weapons/pickups/CoinCollectController.h"
#include "weapons/pickups/CoinController.h"
#include "weapons/pickups/EventCollectableController.h"
#include "weapons/pickups/ExtraItemBoxesHelper.h"
#include "weapons/pickups/ItemBoxController.h"
#include "weapons/pickups/SceneItemManager.h"
#include "weapons/pickups/SimpleShadowController.h"
#include "weapons/pickups/WeaponObjectTrigger.h"

void AddPickUpTypes(Types& types) {
    types.Add<ClockItemController>();
    types.Add<CoinCollectController>();
    types.Add<CoinController>();
    types.Add<EventCollectableController>();
    types.Add<ExtraItemBoxesHelper>();
    types.Add<ItemBoxController>();
    types.Add<KartEventCollectableController>();
    types.Add<SceneItemManager>();
    types.Add<SimpleShadowController>();
    types.Add<WeaponObjectTrigger>();
}
