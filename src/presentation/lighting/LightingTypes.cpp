#include "engine/describe/Types.h"
#include "presentation/lighting/LightData.h"
#include "presentation/lighting/LightPlacement.h"
#include "presentation/lighting/Occlusion.h"
#include "presentation/lighting/Skybox.h"
#include "presentation/lighting/SkyboxTrigger.h"

void AddLightingTypes(Types& types) {
    types.Add<CustomOcclusionController>();
    types.Add<LayerCullManager>();
    types.Add<LightDataAsset>();
    types.Add<LightDataController>();
    types.Add<LightMapDataSetter>();
    types.Add<LightProbePlacer>();
    types.Add<OcclusionSegmentListContainer>();
    types.Add<SkyboxController>();
    types.Add<SkyboxHandler>();
    types.Add<SkyboxTrigger>();
    types.Add<SkyboxTriggerController>();
}
