/*
 * Hands the scenery components to the `Types` it is given, by one plain call for each class.
 * `EnableDepthTexture` and `WaterController` are added like the rest although they declare no
 * `Describe` of their own, since they have no fields to set.
 */
#include "engine/describe/Types.h"
#include "presentation/environment/FollowPosition.h"
#include "presentation/environment/HighlightController.h"
#include "presentation/environment/LightningScript.h"
#include "presentation/environment/MovingMaterials.h"
#include "presentation/environment/RotateController.h"
#include "presentation/environment/SceneSwitches.h"
#include "presentation/environment/TimedSwitch.h"

void AddEnvironmentTypes(Types& types) {
    types.Add<EnableDepthTexture>();
    types.Add<FireController>();
    types.Add<FlowingWaterController>();
    types.Add<FollowPosition>();
    types.Add<HighlightController>();
    types.Add<LightningScript>();
    types.Add<MaterialOffsetScroll>();
    types.Add<RotateController>();
    types.Add<SpecialEventObject>();
    types.Add<TimedSwitch>();
    types.Add<WaterController>();
}
