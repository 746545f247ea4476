#include "backend/config/ABTestManager.h"
#include "backend/config/FeatureToggleHelper.h"
#include "backend/config/RemoteConfigManager.h"
#include "engine/describe/Types.h"

void AddConfigTypes(Types& types) {
    types.Add<ABTestManager>();
    types.Add<FeatureToggleSwitch>();
    types.Add<RemoteConfigManager>();
}
