#include "engine/describe/Types.h"
#include "startup/DeeplinkRewardPopupHelper.h"
#include "startup/HintManager.h"
#include "startup/LoadingTransitionController.h"
#include "startup/Startup.h"
#include "startup/StartupLoadingController.h"

void AddStartupTypes(Types& types) {
    types.Add<DeeplinkRewardPopupHelper>();
    types.Add<HintDef>();
    types.Add<HintManager>();
    types.Add<LoadingTransitionController>();
    types.Add<Startup>();
    types.Add<StartupLoadingController>();
}
