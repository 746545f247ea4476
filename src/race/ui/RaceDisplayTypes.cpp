#include "engine/describe/Types.h"
#include "race/camera/CameraFollowController.h"
#include "race/camera/CameraPathHelper.h"
#include "race/camera/CameraPositionsGenerator.h"
#include "race/camera/ResultsCameraController.h"
#include "race/camera/ScenePrepareCamera.h"
#include "race/tutorials/LineVignette.h"
#include "race/tutorials/RaceVignette.h"
#include "race/tutorials/SlowMotionArea.h"
#include "race/tutorials/TimeScaleManager.h"
#include "race/tutorials/TutorialHelper.h"
#include "race/ui/BatteryDisplay.h"
#include "race/ui/LapDisplayController.h"
#include "race/ui/MinimapController.h"
#include "race/ui/MinimapController2.h"
#include "race/ui/MinimapImage.h"
#include "race/ui/OnlineRaceDisplay.h"
#include "race/ui/PositionUIController.h"
#include "race/ui/RaceEmoteButton.h"
#include "race/ui/RaceEndDisplayController.h"
#include "race/ui/RaceFadeController.h"
#include "race/ui/RaceIntroController.h"
#include "race/ui/ResultItemHelper.h"
#include "race/ui/ResultNameHelper.h"
#include "race/ui/ResultsController.h"
#include "race/ui/ResultsEmotes.h"
#include "race/ui/ResultsPodium.h"
#include "race/ui/ResultsTimeoutPopupHelper.h"
#include "race/ui/StartAnimationController.h"
#include "race/ui/StartBoostController.h"
#include "race/ui/StartBoostFeedback.h"
#include "race/ui/StartLightsController.h"
#include "race/ui/TimeDisplayController.h"
#include "race/ui/UIController.h"
#include "race/ui/UIHitController.h"
#include "race/ui/UITimerIndicator.h"

namespace {

void AddCameraTypes(Types& types) {
    // After the karts, so that it follows where they are and not where they were.
    types.Add<CameraFollowController>().Order(Pass::Fixed, 100);
    types.Add<CameraPathHelper>();
    types.Add<CameraPathSet>();
    types.Add<CameraPositionsGenerator>();
    types.Add<ResultsCameraController>();
    types.Add<ScenePrepareCamera>();
}

void AddStartTypes(Types& types) {
    types.Add<RaceFadeController>();
    types.Add<RaceIntroController>();
    types.Add<StartAnimationController>();
    types.Add<StartBoostController>();
    types.Add<StartBoostFeedback>();
    types.Add<StartLightsController>();
}

void AddHudTypes(Types& types) {
    types.Add<BatteryDisplay>();
    types.Add<LapDisplayController>();
    types.Add<MinimapController>();
    types.Add<MinimapController2>();
    types.Add<MinimapImage>();
    types.Add<OnlineRaceDisplay>();
    types.Add<PositionUIController>();
    types.Add<RaceEmoteButton>();
    types.Add<TimeDisplayController>();
    types.Add<UIController>();
    types.Add<UIHitController>();
    types.Add<UIHitHelper>();
    types.Add<UIRangeIndicator>();
    types.Add<UITimerIndicator>();
}

void AddResultTypes(Types& types) {
    types.Add<RaceEndDisplayController>();
    types.Add<ResultItemHelper>();
    types.Add<ResultNameHelper>();
    types.Add<ResultsController>();
    types.Add<ResultsEmotes>();
    types.Add<ResultsPodium>();
    types.Add<ResultsTimeoutPopupHelper>();
}

void AddTutorialTypes(Types& types) {
    types.Add<LineVignette>();
    types.Add<RaceTutorialConfig>();
    types.Add<RaceVignette>();
    types.Add<SlowMotionArea>();
    types.Add<TimeScaleManager>();
    types.Add<TutorialHelper>();
    types.Add<VignetteHelper>();
    types.Add<VignetteObjectTracker>();
}

} // namespace

void AddRaceDisplayTypes(Types& types) {
    AddCameraTypes(types);
    AddStartTypes(types);
    AddHudTypes(types);
    AddResultTypes(types);
    AddTutorialTypes(types);
}
