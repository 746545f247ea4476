/*
 * Puts the race goal manager and both display components on the type list.
 */
#include "engine/describe/Types.h"
#include "race/goals/RaceGoalDisplay.h"
#include "race/goals/RaceGoalManager.h"

void AddGoalTypes(Types& types) {
    types.Add<RaceGoalDisplay>();
    types.Add<RaceGoalManager>();
    types.Add<RaceGoalRow>();
}
