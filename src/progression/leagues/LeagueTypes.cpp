#include "engine/describe/Types.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/leagues/ProfileAreaReward.h"
#include "progression/leagues/SeasonManager.h"

void AddLeagueTypes(Types& types) {
    types.Add<LeagueManager>();
    types.Add<ProfileAreaReward>();
    types.Add<SeasonManager>();
}
