/*
 * Adds the component classes of the race menus to the given type list. Helpers that are declared
 * beside a screen have lines of their own: adding LevelSelectController, for example, doesn't
 * bring in LevelButton.
 */
#include "engine/describe/Types.h"
#include "race/menus/GarageRaceStartController.h"
#include "race/menus/LevelSelectController.h"
#include "race/menus/SinglePlayerMenuController.h"
#include "race/menus/TimeTrialMenuController.h"
#include "race/menus/TrackUnlockedMenuController.h"

void AddRaceMenuTypes(Types& types) {
    types.Add<GarageRaceStartController>();
    types.Add<LevelButton>();
    types.Add<LevelSelectButton>();
    types.Add<LevelSelectController>();
    types.Add<SinglePlayerMenuController>();
    types.Add<TimetrialChestHelper>();
    types.Add<TimetrialMedalDisplay>();
    types.Add<TimeTrialMenuController>();
    types.Add<TrackUnlockedMenuController>();
}
