#include "engine/describe/Types.h"
#include "matchmaking/MatchmakingHelper.h"

void AddMatchmakingTypes(Types& types) {
    types.Add<MatchmakingHelper>();
}
