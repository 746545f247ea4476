/*
 * Adds the career menu types to the list handed in, one call for each; CareerIcon is left out,
 * since it is a plain struct inside CareerButtonHelper and not a component of its own.
 */
#include "engine/describe/Types.h"
#include "progression/career/menus/CareerCupImages.h"
#include "progression/career/menus/CareerCupMenuController.h"
#include "progression/career/menus/CareerLevelsMenuController.h"
#include "progression/career/menus/CareerNodes.h"
#include "progression/career/menus/CareerUIIndicator.h"

void AddCareerMenuTypes(Types& types) {
    types.Add<CareerButtonHelper>();
    types.Add<CareerCupMenuController>();
    types.Add<CareerCupPathImage>();
    types.Add<CareerLevelsMenuController>();
    types.Add<CareerLobbyController>();
    types.Add<CareerLockHelper>();
    types.Add<CareerRewardButtonHelper>();
    types.Add<CareerUIIndicator>();
    types.Add<CupButtonController>();
}
