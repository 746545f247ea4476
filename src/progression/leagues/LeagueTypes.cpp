/*
 * Registers the component classes of the leagues and seasons with the engine's table of types, in
 * one function.
 */
#include "engine/describe/Types.h"
#include "progression/leagues/ArenaRewardHelper.h"
#include "progression/leagues/LeagueItemHelper.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/leagues/LeagueUIIndicator.h"
#include "progression/leagues/LeagueUpMenuController.h"
#include "progression/leagues/LeagueViewController.h"
#include "progression/leagues/ProfileAreaReward.h"
#include "progression/leagues/SeasonEndMenuController.h"
#include "progression/leagues/SeasonEndPopupController.h"
#include "progression/leagues/SeasonManager.h"
#include "progression/leagues/SeasonPopupController.h"

// A new component class of this kind needs its own entry here. Value types that are only described
// as part of a component, such as `LeagueItemHelper::StepSize` and the cards of
// `ArenaRewardHelper`, have none.
void AddLeagueTypes(Types& types) {
    types.Add<ArenaRewardHelper>();
    types.Add<LeagueGround>();
    types.Add<LeagueItemHelper>();
    types.Add<LeagueManager>();
    types.Add<LeagueUIIndicator>();
    types.Add<LeagueUpMenuController>();
    types.Add<LeagueViewController>();
    types.Add<ProfileAreaReward>();
    types.Add<SeasonEndMenuController>();
    types.Add<SeasonEndPopupController>();
    types.Add<SeasonManager>();
    types.Add<SeasonPopupController>();
}
