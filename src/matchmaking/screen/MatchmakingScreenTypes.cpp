#include "engine/describe/Types.h"
#include "matchmaking/screen/MatchmakingButtonHelper.h"
#include "matchmaking/screen/MatchmakingDisplayController.h"
#include "matchmaking/screen/MatchmakingMenu.h"

void AddMatchmakingScreenTypes(Types& types) {
    types.Add<MatchmakingButtonHelper>();
    types.Add<MatchmakingDisplayController>();
    types.Add<MatchmakingMenu>();
}
