/*
 * Registers the component and data types of kart physics with the engine's type list, in one
 * function and in alphabetical order.
 */
#include "engine/describe/Types.h"
#include "kart/physics/BoostPadSwitcher.h"
#include "kart/physics/BoostPadTrigger.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/GravityTrigger.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartCollisionManager.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/KartResetController.h"
#include "kart/physics/KartSlipstreamController.h"
#include "kart/physics/KartUpdateController.h"
#include "kart/physics/PartHelper.h"
#include "kart/physics/RespawnPreventionAreas.h"
#include "kart/physics/SurfaceData.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/physics/WheelController.h"

// A new type of this folder needs its header above and a line here. DriftChallengeSurface and
// NoRespawnBounds have no header of their own name in the list; they come in through the other
// includes.
void AddKartPhysicsTypes(Types& types) {
    types.Add<BoostPadSwitcher>();
    types.Add<BoostPadTrigger>();
    types.Add<DriftChallengeSurface>();
    types.Add<DriftController>();
    types.Add<GravityTrigger>();
    types.Add<KartBatteryController>();
    types.Add<KartBoostController>();
    // The only entry with an explicit order. KartPhysicsHelper does its share of the step for this
    // type, so changing the number shifts when karts move relative to other work in the fixed
    // pass.
    types.Add<KartCollisionManager>().Order(Pass::Fixed, -10);
    types.Add<KartInputController>();
    types.Add<KartPhysicsController>();
    types.Add<KartPhysicsHelper>();
    types.Add<KartPhysicsSettings>();
    types.Add<KartResetController>();
    types.Add<KartSlipstreamController>();
    types.Add<KartUpdateController>();
    types.Add<NoRespawnBounds>();
    types.Add<PartHelper>();
    types.Add<RespawnPreventionAreas>();
    types.Add<SurfaceData>();
    types.Add<SurfaceDef>();
    types.Add<WheelController>();
}
