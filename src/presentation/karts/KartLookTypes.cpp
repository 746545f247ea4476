/*
 * Registers the components that make up a kart's look with the engine's type list. Three of them
 * ask for a late place in the frame because they read what others have moved by then; the rest are
 * added without an order.
 */
#include "engine/describe/Types.h"
#include "presentation/karts/CarShadowController.h"
#include "presentation/karts/DriftParticleHelper.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/KartExhaustController.h"
#include "presentation/karts/KartMaterialController.h"
#include "presentation/karts/KartShaker.h"
#include "presentation/karts/KartVisibilityController.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/karts/SeeThrough.h"
#include "presentation/karts/ShadowTarget.h"
#include "presentation/karts/SimpleKartShadowController.h"
#include "presentation/karts/SlipstreamEffectHelper.h"
#include "presentation/karts/SuspensionVisualController.h"
#include "presentation/karts/TireMaterialController.h"
#include "presentation/karts/TireVisualController.h"
#include "presentation/karts/WheelEffects2.h"

void AddKartLookTypes(Types& types) {
    // After the models have been placed for the frame.
    types.Add<CarShadowController>().Order(Pass::Late, 100);
    types.Add<DriftParticleHelper>();
    // Needs no order of its own, because KartUpdateController decides when it steps.
    types.Add<KartEffectsController>();
    types.Add<KartExhaustController>();
    types.Add<KartMaterialController>();
    // After the camera.
    types.Add<SeeThrough>().Order(Pass::Late, 100);
    // Its own frame callback shakes only in menus; for a race KartVisualController calls it within
    // the fixed step.
    types.Add<KartShaker>();
    // Its distance is refreshed through FrameDistributor and not by a frame callback.
    types.Add<KartVisibilityController>();
    types.Add<KartVisualController>();
    types.Add<ShadowTarget>();
    types.Add<SimpleKartShadowController>();
    types.Add<SlipstreamEffectHelper>();
    types.Add<SuspensionVisualController>();
    types.Add<TireMaterialController>();
    types.Add<TireVisualController>();
    // After the tyres have moved.
    types.Add<WheelEffects2>().Order(Pass::Late, 100);
}
