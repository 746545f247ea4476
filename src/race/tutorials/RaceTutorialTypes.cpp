#include "engine/describe/Types.h"
#include "race/tutorials/LineVignette.h"
#include "race/tutorials/RaceVignette.h"
#include "race/tutorials/SlowMotionArea.h"
#include "race/tutorials/TimeScaleManager.h"
#include "race/tutorials/TutorialHelper.h"

void AddRaceTutorialTypes(Types& types) {
    types.Add<LineVignette>();
    types.Add<RaceTutorialConfig>();
    types.Add<RaceVignette>();
    types.Add<SlowMotionArea>();
    types.Add<TimeScaleManager>();
    types.Add<TutorialHelper>();
    types.Add<VignetteHelper>();
    types.Add<VignetteObjectTracker>();
}
