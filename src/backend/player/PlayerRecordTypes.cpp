#include "backend/player/CurrentSessionManager.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/PlayerStatsManager.h"
#include "backend/player/TimeManager.h"
#include "engine/describe/Types.h"

void AddPlayerRecordTypes(Types& types) {
    types.Add<PlayerDataHelper>();
    types.Add<PlayerStatsManager>();
    types.Add<TimeManager>();
    types.Add<CurrentSessionManager>();
}
