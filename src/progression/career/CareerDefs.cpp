#include "progression/career/CareerDefs.h"

#include "engine/assets/TextAsset.h"
#include "engine/describe/Description.h"
#include "race/ai/AIDef.h"
#include "weapons/core/WeaponDef.h"

void CareerGoalDef::Describe(Description<CareerGoalDef>& d) {
    d.Field("goalType", &CareerGoalDef::goalType);
    d.Field("requiredValue", &CareerGoalDef::requiredValue);
}

void CareerLevelDef::Describe(Description<CareerLevelDef>& d) {
    d.Field("trackID", &CareerLevelDef::trackID);
    d.Field("mirroredTrack", &CareerLevelDef::mirroredTrack);
    d.Field("ghosts", &CareerLevelDef::ghosts);
    d.Field("opponents", &CareerLevelDef::opponents);
    d.Field("gameType", &CareerLevelDef::gameType);
    d.Field("lapCount", &CareerLevelDef::lapCount);
    d.Field("raceGoal", &CareerLevelDef::raceGoal);
    d.Field("extraGoal1", &CareerLevelDef::extraGoal1);
    d.Field("extraGoal2", &CareerLevelDef::extraGoal2);
    d.Field("startTime", &CareerLevelDef::startTime);
    d.Field("disableStartBoost", &CareerLevelDef::disableStartBoost);
    d.Field("itemDrops", &CareerLevelDef::itemDrops);
    d.Field("bannedItems", &CareerLevelDef::bannedItems);
    d.Field("bannedItemsBots", &CareerLevelDef::bannedItemsBots);
}

void CareerCupDef::Describe(Description<CareerCupDef>& d) {
    d.Field("careerLevelDefs", &CareerCupDef::careerLevelDefs);
}
