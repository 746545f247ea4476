/*
 * Enters the components of the race display in the Types it is given, with one Add for each.
 * UIHitHelper and UIRangeIndicator have no header of their own name here and come in with the
 * others. RaceIntroTutorial also has a Describe but isn't entered: it is a plain struct that
 * RaceIntroController holds by value in a list and describes as its field "tutorials".
 */
#include "engine/describe/Types.h"
#include "race/ui/BatteryDisplay.h"
#include "race/ui/LapDisplayController.h"
#include "race/ui/MinimapController.h"
#include "race/ui/MinimapController2.h"
#include "race/ui/MinimapImage.h"
#include "race/ui/OnlineRaceDisplay.h"
#include "race/ui/PositionUIController.h"
#include "race/ui/RaceEmoteButton.h"
#include "race/ui/RaceFadeController.h"
#include "race/ui/RaceIntroController.h"
#include "race/ui/StartAnimationController.h"
#include "race/ui/StartBoostController.h"
#include "race/ui/StartBoostFeedback.h"
#include "race/ui/StartLightsController.h"
#include "race/ui/TimeDisplayController.h"
#include "race/ui/UIController.h"
#include "race/ui/UIHitController.h"
#include "race/ui/UITimerIndicator.h"

// A new component of the race display needs both its header above and a line here.
void AddRaceDisplayTypes(Types& types) {
    types.Add<BatteryDisplay>();
    types.Add<LapDisplayController>();
    types.Add<MinimapController>();
    types.Add<MinimapController2>();
    types.Add<MinimapImage>();
    types.Add<OnlineRaceDisplay>();
    types.Add<PositionUIController>();
    types.Add<RaceEmoteButton>();
    types.Add<RaceFadeController>();
    types.Add<RaceIntroController>();
    types.Add<StartAnimationController>();
    types.Add<StartBoostController>();
    types.Add<StartBoostFeedback>();
    types.Add<StartLightsController>();
    types.Add<TimeDisplayController>();
    types.Add<UIController>();
    types.Add<UIHitController>();
    types.Add<UIHitHelper>();
    types.Add<UIRangeIndicator>();
    types.Add<UITimerIndicator>();
}
