/*
 * Registers the career's definitions and the controller of its teaching cup with the engine's
 * types.
 */
#include "engine/describe/Types.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"

void AddCareerTypes(Types& types) {
    types.Add<CareerCupDef>();
    types.Add<CareerGoalDef>();
    types.Add<CareerLevelDef>();
    types.Add<FtueCupController>();
}
