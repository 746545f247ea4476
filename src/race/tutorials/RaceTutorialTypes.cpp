#include "engine/describe/Types.h"
#include "race/tutorials/LightningTutorial.h"
#include "race/tutorials/LineVignette.h"
#include "race/tutorials/RaceVignette.h"
#include "race/tutorials/SlowMotionArea.h"
#include "race/tutorials/StartBoostTutorial.h"
#include "race/tutorials/SteeringTutorialHelper.h"
#include "race/tutorials/TimeScaleManager.h"
#include "race/tutorials/TutorialHelper.h"
#include "race/tutorials/TutorialTrigger.h"
#include "race/tutorials/WeaponTutorialHelper.h"

void AddRaceTutorialTypes(Types& types) {
    types.Add<GivesWayToLessons>();
    types.Add<LightningTutorial>();
    types.Add<LightningTutorialTrigger>();
    types.Add<LineVignette>();
    types.Add<RaceTutorialConfig>();
    types.Add<RaceVignette>();
    types.Add<SlowMotionArea>();
    types.Add<SpotlightGraphic>();
    types.Add<StartBoostTutorial>();
    types.Add<SteeringTutorialHelper>();
    types.Add<TimeScaleManager>();
    types.Add<TutorialElementHider>();
    types.Add<TutorialHelper>();
    types.Add<TutorialTrigger>();
    types.Add<VignetteHelper>();
    types.Add<VignetteObjectTracker>();
    types.Add<WeaponTutorialHelper>();
}
