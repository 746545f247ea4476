#include "engine/describe/Types.h"
#include "race/goals/RaceGoalManager.h"

void AddGoalTypes(Types& types) {
    types.Add<RaceGoalManager>();
}
