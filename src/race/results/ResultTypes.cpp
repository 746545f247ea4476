#include "engine/describe/Types.h"
#include "race/results/RaceEndDisplayController.h"
#include "race/results/ResultItemHelper.h"
#include "race/results/ResultNameHelper.h"
#include "race/results/ResultsController.h"
#include "race/results/ResultsEmotes.h"
#include "race/results/ResultsPodium.h"
#include "race/results/ResultsTimeoutPopupHelper.h"

void AddResultTypes(Types& types) {
    types.Add<RaceEndDisplayController>();
    types.Add<ResultItemHelper>();
    types.Add<ResultNameHelper>();
    types.Add<ResultsController>();
    types.Add<ResultsEmotes>();
    types.Add<ResultsPodium>();
    types.Add<ResultsTimeoutPopupHelper>();
}
