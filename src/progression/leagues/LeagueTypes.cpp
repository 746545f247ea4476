#include "engine/describe/Types.h"
#include "progression/leagues/LeagueManager.h"

void AddLeagueTypes(Types& types) {
    types.Add<LeagueManager>();
}
